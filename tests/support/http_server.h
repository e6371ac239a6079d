// A small web server on this machine, for one test. It answers what the test tells it to, and nothing else.
//
//     HttpServer server;
//     server.answers["/cars.json"] = {.body = "[]"};
//     net::Get(server.Address("/cars.json"));
#pragma once

#include <atomic>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

class HttpServer
{
public:
    enum class Ends { Whole, Slowly, BrokenOff, Never };

    struct Answer
    {
        int status = 200;
        std::string headers = {}; // further lines, each with its "\r\n"
        std::string body = {};
        Ends ends = Ends::Whole; // the others come after half of the body; Slowly: the rest takes 1.4 seconds
        int64_t announced = -1;  // bytes; -1: as many as there are
    };

    HttpServer();
    ~HttpServer();

    std::string Address(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }

    std::map<std::string, Answer> answers; // by path; to be set before the request. Others get status 404
    std::vector<std::string> Requests();   // whole, as they came

private:
    void Listen();
    void Serve(int client);

    int listener, port;
    std::atomic<bool> ending = false;
    std::mutex guard;
    std::vector<std::string> requests;
    std::vector<std::jthread> clients;
    std::jthread thread;
};
