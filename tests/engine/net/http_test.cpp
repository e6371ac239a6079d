// Requests to a server on this machine.

#include "engine/net/http.h"
#include "engine/storage/files.h"
#include "support/engine_test.h"
#include "support/http_server.h"

using namespace engine;
using net::Outcome;

namespace
{

class HttpTest : public EngineTest
{
protected:
    HttpTest() { net::SetOnline(true); }

    template <class Condition>
    void WaitUntil(Condition condition)
    {
        for (int i = 0; i < 500 && !condition(); ++i) Frames(1);
        EXPECT_TRUE(condition());
    }
    const net::Response& AnswerTo(net::Request request)
    {
        WaitUntil([&] { return request.IsDone(); });
        last = request;
        return last.Answer();
    }

    const std::filesystem::path file = files::DataFolder() / "KRV" / "car";
    HttpServer server;
    net::Request last;
};

Routine Fetch(std::string address, net::Response& response) { response = co_await net::Get(address, 5); }

}

TEST_F(HttpTest, AnswersReachCallbacksAndRoutines)
{
    const std::string body("a body\0 with everything\r\n", 25);
    server.answers["/old"] = {.status = 302, .headers = "Location: /new\r\n", .body = "moved"};
    server.answers["/new"] = {.body = body};
    std::string got;
    net::Get(server.Address("/old"), 5, [&](const net::Response& response) { got = response.body; });
    net::Response response;
    Detach(Fetch(server.Address("/new"), response));
    EXPECT_EQ(got, "");
    WaitUntil([&] { return !got.empty() && response; });
    EXPECT_EQ(got, body);
    EXPECT_EQ(response.body, body);
    EXPECT_EQ(response.status, 200);

    const net::Response& head = AnswerTo(net::Head(server.Address("/new")));
    EXPECT_TRUE(head);
    EXPECT_EQ(head.length, 25);
    EXPECT_EQ(head.body, "");

    AnswerTo(net::Post(server.Address("/new"), {{"feedback", "50 % & more=\xc3\xab"}, {"age", "1"}}));
    EXPECT_TRUE(server.Requests().back().starts_with("POST /new "));
    EXPECT_TRUE(server.Requests().back().ends_with("\r\n\r\nfeedback=50%20%25%20%26%20more%3D%C3%AB&age=1"));
}

TEST_F(HttpTest, FailuresAreToldApartAndLeaveNoFile)
{
    const std::string body(100'000, 'x');
    server.answers["/broken-off"] = {.body = body, .ends = HttpServer::Ends::BrokenOff};
    server.answers["/never"] = {.body = body, .ends = HttpServer::Ends::Never};
    server.answers["/in-circles"] = {.status = 302, .headers = "Location: /in-circles\r\n"};
    server.answers["/endless"] = {.body = std::string(net::LargestBody + 1, 'x')};
    server.answers["/to-a-file"] = {.status = 302, .headers = "Location: file:///etc/hostname\r\n"};
    ASSERT_TRUE(files::Write(file, "old"));

    struct Case
    {
        std::string address;
        Outcome outcome;
        int status;
    };
    for (const Case& each : {Case{server.Address("/missing"), Outcome::BadStatus, 404},
                             Case{server.Address("/broken-off"), Outcome::NoConnection, 200},
                             Case{server.Address("/never"), Outcome::TimedOut, 200},
                             Case{server.Address("/to-a-file"), Outcome::Failed, 302},
                             Case{server.Address("/in-circles"), Outcome::Failed, 302},
                             Case{"http://127.0.0.1:1/", Outcome::NoConnection, 0},
                             Case{"file:///etc/hostname", Outcome::Failed, 0}, Case{"", Outcome::Failed, 0}})
        for (bool intoFile : {false, true})
        {
            const net::Response& response =
                AnswerTo(intoFile ? net::Download(each.address, file, 0.3f) : net::Get(each.address, 0.3f));
            EXPECT_EQ(response.outcome, each.outcome) << each.address;
            EXPECT_EQ(response.status, each.status) << each.address;
            EXPECT_NE(response.error, "");
            EXPECT_EQ(files::Read(file), "old");
            EXPECT_EQ(std::distance(std::filesystem::directory_iterator(file.parent_path()), {}), 1);
        }

    server.answers["/whole"] = {.body = body};
    EXPECT_EQ(AnswerTo(net::Download(server.Address("/whole"), file / "below a file")).outcome, Outcome::Failed);
    EXPECT_EQ(AnswerTo(net::Get(server.Address("/endless"))).outcome, Outcome::Failed);
}

TEST_F(HttpTest, ADownloadTellsItsProgressAndCanBeAborted)
{
    const std::string body(1'000'000, 'x');
    server.answers["/whole"] = {.body = body};
    server.answers["/never"] = {.body = body, .ends = HttpServer::Ends::Never};

    net::Request download = net::Download(server.Address("/never"), file);
    WaitUntil([&] { return download.Received() == 500'000; });
    EXPECT_FALSE(download.IsDone());
    EXPECT_FLOAT_EQ(download.Progress(), 0.5f);
    download.Abort();
    EXPECT_EQ(AnswerTo(download).outcome, Outcome::Aborted);
    EXPECT_FALSE(std::filesystem::exists(file));

    EXPECT_TRUE(AnswerTo(net::Download(server.Address("/whole"), file)));
    EXPECT_EQ(last.Progress(), 1);
    EXPECT_EQ(last.Received(), 1'000'000);
    EXPECT_EQ(files::Read(file), body);

    // Asked for again before the first has ended.
    const net::Request first = net::Download(server.Address("/never"), file);
    WaitUntil([&] { return first.Received() == 500'000; });
    const net::Request second = net::Download(server.Address("/never"), file);
    WaitUntil([&] { return second.Received() == 500'000; });
    first.Abort();
    EXPECT_TRUE(AnswerTo(net::Download(server.Address("/whole"), file)));
    second.Abort();
    EXPECT_EQ(AnswerTo(second).outcome, Outcome::Aborted);
    EXPECT_EQ(files::Read(file), body);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(file.parent_path()), {}), 1);

    net::Get(server.Address("/never"));
    runtime.reset(); // does not wait for it
}

TEST_F(HttpTest, OfflineNothingIsSent)
{
    net::SetOnline(false);
    EXPECT_FALSE(net::IsOnline());
    EXPECT_EQ(AnswerTo(net::Get(server.Address("/"))).outcome, Outcome::NoConnection);
    EXPECT_TRUE(server.Requests().empty());
}
