#include "support/http_server.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

HttpServer::HttpServer()
{
    listener = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(listener, reinterpret_cast<sockaddr*>(&address), size); // port 0: any that is free
    listen(listener, 16);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    thread = std::jthread([this] { Listen(); });
}

HttpServer::~HttpServer()
{
    ending = true;
    thread.join();
    clients.clear();
    close(listener);
}

std::vector<std::string> HttpServer::Requests()
{
    std::lock_guard lock(guard);
    return requests;
}

void HttpServer::Listen()
{
    while (!ending)
    {
        pollfd waiting{listener, POLLIN, 0};
        if (poll(&waiting, 1, 5) > 0)
            clients.emplace_back([this, client = accept(listener, nullptr, nullptr)] { Serve(client); });
    }
}

void HttpServer::Serve(int client)
{
    std::string request;
    size_t length = std::string::npos; // with the body
    char buffer[4096];
    while (request.size() < length)
    {
        const ssize_t count = recv(client, buffer, sizeof buffer, 0);
        if (count <= 0) break;
        request.append(buffer, count);
        const size_t head = request.find("\r\n\r\n"), body = request.find("Content-Length: ");
        if (head != std::string::npos) length = head + 4 + (body < head ? std::stoul(request.substr(body + 16)) : 0);
    }
    {
        std::lock_guard lock(guard);
        requests.push_back(request);
    }
    const size_t path = request.find(' ') + 1;
    const auto found = answers.find(request.substr(path, request.find(' ', path) - path));
    const Answer answer = found == answers.end() ? Answer{.status = 404, .body = "nothing here"} : found->second;
    std::string reply =
        "HTTP/1.1 " + std::to_string(answer.status) + " As told\r\nConnection: close\r\n" +
        "Content-Length: " + std::to_string(answer.announced < 0 ? std::ssize(answer.body) : answer.announced) +
        "\r\n" + answer.headers + "\r\n";
    if (!request.starts_with("HEAD"))
        reply += answer.body.substr(0, answer.ends == Ends::Whole ? std::string::npos : answer.body.size() / 2);
    send(client, reply.data(), reply.size(), MSG_NOSIGNAL);
    while (answer.ends == Ends::Never && !ending) usleep(1000);
    const size_t half = answer.body.size() / 2, piece = (half + 2) / 2;
    for (size_t at = half; answer.ends == Ends::Slowly && request[0] == 'G' && at < answer.body.size(); at += piece)
    {
        usleep(700'000);
        send(client, answer.body.data() + at, std::min(piece, answer.body.size() - at), MSG_NOSIGNAL);
    }
    shutdown(client, SHUT_RDWR);
    close(client);
}
