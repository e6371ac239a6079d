#include "services/promotion/promotion.h"

#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "engine/net/http.h"
#include "engine/render/texture.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"

#include <nlohmann/json.hpp>

namespace promotion
{

std::filesystem::path Shelf::File(int number) const
{
    return files::DataFolder() / fmt::format(fmt::runtime(file), number);
}

std::unique_ptr<Sprite> Shelf::Picture(int number) const
{
    const auto content = files::Read(File(number));
    if (!content) return nullptr;
    try
    {
        return Sprite::Of(Texture::Decode(content->data(), content->size()));
    }
    catch (const std::exception& problem)
    {
        log::Warning("promotion {}: {}", number, problem.what());
        return nullptr;
    }
}

Routine Fetch(const Shelf& shelf, int number, Json offer)
{
    const auto text = [&](const char* key) {
        const auto value = offer.is_object() ? offer.find(key) : offer.end();
        return value != offer.end() && value->is_string() ? value->get<std::string>() : std::string();
    };
    const std::string image = text("image_url");
    if (image.empty() || image.find(".mp4") != std::string::npos) co_return;
    if (shelf.Image(number) == image && shelf.Has(number)) co_return;

    constexpr float Patience = 60; // seconds
    const net::Response answer = co_await net::Get(image, Patience);
    if (!answer) co_return;
    const auto keep = InBackground([file = shelf.File(number), body = answer.body] {
        Texture::Decode(body.data(), body.size()); // throws where it is no picture
        return files::Write(file, body);
    });
    try
    {
        if (!co_await keep) co_return;
    }
    catch (const std::exception& problem)
    {
        log::Warning("promotion {}: {}", image, problem.what());
        co_return;
    }
    const preferences::Together all;
    shelf.Image(number) = image;
    shelf.Link(number) = text("click_url");
    shelf.Campaign(number) = text("campaign");
}

}
