#!/usr/bin/env python3
"""Simulates half a year of some players, with the prices and prizes that the game's own files hold: README.md tells more."""
import csv
import json
import re
import sys
from collections import Counter
from pathlib import Path
from random import Random
from statistics import median

# ---- What only play tells: measured with drivers who keep the rules, in a dozen lessons and five races

LESSON_MINUTES = 1.5, 3.2  # the first and the last one
MINUTES = dict(result=0.6, meeting=0.5, search=0.6, passenger=0.6, video=0.2, card=0.3, restart=0.15)  # meeting: the opponent
RIDE_SPEED = 400  # metres a minute, with stops and lights
RULE_COINS = dict(lesson=60, ride=40, race=45)  # for signs and lights, beside the prize; all who drive get BELT_AND_ENGINE too
BELT_AND_ENGINE = 40
STARS, BLUEPRINTS, CAR_PARTS = 6, 0.6, 0.07  # found in a minute on the roads of the free drive

# Minutes of play an evening, a half more on the first one; shares of evenings with play, of lessons lost, of races won and of
# videos watched; mistakes in a lesson, hits in a ride.
PLAYERS = {
    "diligent": dict(minutes=45, evenings=0.9, lost=0.10, races=0.65, videos=0.2, mistakes=0.3, hits=0.4),
    "casual": dict(minutes=20, evenings=0.7, lost=0.30, races=0.35, videos=0.1, mistakes=0.7, hits=1.2),
    "no videos": dict(minutes=30, evenings=0.8, lost=0.15, races=0.50, videos=0.0, mistakes=0.4, hits=0.7),
    "many videos": dict(minutes=30, evenings=0.8, lost=0.15, races=0.50, videos=0.9, mistakes=0.4, hits=0.7),
    "hopeless": dict(minutes=20, evenings=0.7, lost=1.00, races=0.00, videos=0.0, mistakes=3.0, hits=5.0),
}
PLEASURES = 0.3  # the share of each currency that goes into paints, spoilers and scratch cards
DAYS, RUNS = (1, 2, 7, 14, 30, 90, 180), 9  # the tables show the middle run

# ---- What stands in the code

LESSONS = 160
CRATES = {"free": dict(coins=(100, 200), bp=(2, 3), keys=(1, 2)),
          "vip": dict(coins=(500, 500, 1000), bp=(4, 4, 8), keys=(3, 3, 3, 3, 6))}
GIFT = 150  # coins, the middle one
GROUPS = {6: "blueprints", 14: "keys", 24: "blueprints", 36: "blueprints", 50: "keys", 66: "keys", 84: "blueprints",
          104: "keys", 126: "keys", 150: "blueprints"}  # last levels, and what they pay
FARES = ((644, 192), (966, 237), (9999, 287))  # up to so many metres
OPTIONS = {"ColorPrc": 1, "DecalPrc": 2, "RimPrc": 4, "SplrPrc": 8, "NeonPrc": 16}  # and their bits in Cust_Op
CURRENCIES = {"coins": ("Coin", "C"), "keys": ("Key", "K"), "blueprints": ("BP", "B")}  # as Cars.json writes them

ROOT = Path(__file__).resolve().parents[2]
ASSETS = ROOT / "assets"


def read(path):
    """The game's files may hold comments."""
    return json.loads(re.sub(r"(^|(?<=[,{}\]]))\s*//.*$", "", (ASSETS / path).read_text(encoding="utf-8"), flags=re.M))


def find(pattern, path): return re.search(pattern, path.read_text(encoding="utf-8"))[1]
def table(name): return csv.DictReader((ROOT / f"tools/levels/{name}.csv").read_text(encoding="utf-8").splitlines())


class Game:
    """What its files say."""
    def __init__(self):
        self.remote = read("settings/remote_values.json")
        self.parts = {row["key"]: row["count"] for row in read("resources/Garage/BluePrints.asset.json")["data"]}
        self.cards = list(read("resources/scratchdata.json")["scratchdata"]["items"].values())
        self.crate_cars = re.findall(r'"(\w+)"', find(r"Rewardedcars\{([^}]*)", ROOT / "src/ui/rewards/crate_manager.h"))
        self.ride_metres = [int(metres) for place in table("places") for metres in place["drop_metres"].split()]
        self.metres_for_belt = int(find(r"Enough = (\d+)", ROOT / "src/play/level/cockpit.cpp"))
        self.read_lessons()
        self.read_races()
        self.read_cars()

    def read_lessons(self):
        self.levels = read("resources/Career_level_data_1_1.json")
        a_coin = int(find(r'"Amount": (\d+)', ASSETS / "resources/Items/RoadCoin.template.json"))
        a_line = a_coin * (ASSETS / "resources/Items/RoadCoins.template.json").read_text().count('"Items/RoadCoin"')
        self.road_coins, self.tiers, self.bonus = {}, {}, {}
        for n in range(1, LESSONS + 1):
            self.road_coins[n] = a_line * (ASSETS / f"scenes/Level_{n}.scene.json").read_text().count('"Items/RoadCoins"')
            level = read(f"resources/Level/Level_{n}.asset.json")
            self.tiers[n], self.bonus[n] = level["Difficulty"], level.get("CoinTarget", 0)

    def read_races(self):
        ladder = read("resources/ChallengeData.template.json")["components"][0]
        self.opens_race = {row["CareerLevel"] for row in ladder["levels"]}
        self.race_steps = ladder["rewardsNormal"], ladder["rewardsAfterCompletion"]
        races = read("resources/Challenge_level_data_1_1.json").values()
        self.race_prize = median(race["win_amount"] for race in races if isinstance(race, dict))
        self.race_minutes = median(float(race["player_seconds"]) for race in table("races")) / 60

    def read_cars(self):
        self.cars = {car["Name"]: car for car in read("resources/Garage/Cars.json")["Cardata"]}
        self.priced = {kind: sorted((car[f"{kind}_Val"], name) for name, car in self.cars.items() if car.get(f"U_{kind}"))
                       for kind in ("Coin", "Key", "BP", "XP")}
        self.options = [(currency, option[key], (name, kind, number)) for name, car in self.cars.items()
                        for kind, bit in OPTIONS.items() if car["Cust_Op"] & bit
                        for number, option in enumerate(car[kind])
                        for currency, (_, key) in CURRENCIES.items() if option.get(key)]
        self.options.sort(key=lambda option: option[1])


class Player:
    def __init__(self, game, habits, seed=0):
        self.game, self.chance = game, Random(seed)
        self.__dict__.update(habits)
        self.purse = Counter({currency: game.remote[f"Default{short}_balance"]
                              for currency, short in (("coins", "Coins"), ("keys", "Keys"), ("blueprints", "BP"))})
        self.earned, self.spent, self.decorated = Counter(self.purse), Counter(), Counter()
        self.clock = self.left = 0  # minutes played in all, and left this evening
        self.cars, self.options = [next(name for name, car in game.cars.items() if car.get("IsU"))], set()
        self.first_car = None  # minutes until it was bought
        self.level, self.stars, self.all_stars, self.records = 1, {}, 0, 0
        self.open_races = self.race_wins = 0
        self.parts, self.news = Counter(), []

    def happens(self, share): return self.chance.random() < share
    def count(self, mean, most): return sum(self.happens(mean / most) for _ in range(most))

    def spend_time(self, minutes):
        self.clock += minutes
        self.left -= minutes

    def watches(self, videos=1):
        if not self.happens(self.videos): return False
        self.spend_time(videos * MINUTES["video"])
        return True

    def get(self, currency, amount, factor=1):
        """With a factor, a video multiplies it."""
        if factor > 1 and amount > 0 and self.watches(): amount *= factor
        self.purse[currency] += amount
        self.earned[currency] += amount

    def pay(self, currency, price):
        self.purse[currency] -= price
        self.spent[currency] += price

    def get_car(self, name):
        self.cars.append(name)
        self.news.append(name)

    # ---- Driving

    def drive_lesson(self):
        number = self.level if self.level <= LESSONS else self.chance.randint(1, LESSONS)
        is_lost = self.happens(self.lost)
        driven = 0.5 if is_lost else 1  # of the way
        mistakes = self.count(self.mistakes, 3)
        first, last = LESSON_MINUTES
        self.spend_time(driven * (first + (last - first) * number / LESSONS) + MINUTES["result"])
        on_the_way = self.game.road_coins[number] + RULE_COINS["lesson"] * (4 - mistakes) / 4
        self.get("coins", BELT_AND_ENGINE + int(driven * on_the_way))
        if not is_lost: self.win_lesson(number, max(3 - mistakes, 1))

    def win_lesson(self, number, stars):
        prize = round(self.game.remote[f"star_{('one', 'two', 'three')[stars - 1]}_score"]
                      * self.game.levels[str(number)]["Earnings_Multiplier"])
        if number not in self.stars: prize += self.game.bonus[number]
        self.get("coins", prize, self.chance.choice((2, 3)))
        if (self.all_stars + stars) // 10 > self.all_stars // 10:  # a level of experience
            self.get("coins", int(1.25 * prize / 10) * 10)
        self.all_stars += stars
        self.records += stars > self.stars.get(number, 0) or sum(self.stars.values()) == 3 * LESSONS
        self.stars[number] = max(stars, self.stars.get(number, 0))
        if number == self.level: self.go_on(number)

    def go_on(self, number):
        remote, tiers = self.game.remote, self.game.tiers
        self.level += 1
        self.open_races += number in self.game.opens_race
        if number in (min(self.game.opens_race), remote["unlock_freedrive_level_no"]): self.news.append("races or free drive")
        if tiers.get(number + 1) != tiers[number]: self.get("keys", self.game.levels[tiers[number] + "_KeysReward"])
        if number in GROUPS:
            self.get(GROUPS[number], remote["groups_keys_reward_data"][f"group{list(GROUPS).index(number) + 1}"], 2)

    def ride(self):
        self.cruise(MINUTES["search"])
        metres = self.chance.choice(self.game.ride_metres)
        self.spend_time(MINUTES["passenger"] + metres / RIDE_SPEED)
        fare = next(fare for most, fare in FARES if metres <= most) * self.game.remote["passenger_fare_multiplier"]
        self.get("coins", RULE_COINS["ride"])
        self.get("coins", max(fare - self.count(self.hits, 5) * self.game.remote["passenger_missions_deduction"], 0), 2)

    def cruise(self, minutes=2.0):
        self.spend_time(minutes)
        for _ in range(round(STARS * minutes)):
            least, most = self.game.remote["freedrive_start_coins"], self.game.remote["freedrive_end_coins"]
            self.get("coins", self.chance.randrange(least, most))
        self.get("blueprints", self.count(BLUEPRINTS * minutes, 4))
        wanted = next((car for car in self.game.parts if car not in self.cars), None)
        if wanted and self.happens(CAR_PARTS * minutes):
            self.parts[wanted] += 1
            if self.parts[wanted] == self.game.parts[wanted]: self.get_car(wanted)

    def race(self, mode=0):
        """Without a mode it is one that the career has opened; the two modes cost coins or videos."""
        self.spend_time(MINUTES["meeting"] + self.game.race_minutes + MINUTES["result"])
        if mode and not self.watches(self.game.remote[f"racemode_{mode}_entry_ads"]):
            self.pay("coins", self.game.remote[f"racemode_{mode}_entry_coins"])
        self.get("coins", BELT_AND_ENGINE + RULE_COINS["race"])
        if not self.happens(self.races): return
        self.get("coins", self.game.race_prize, self.chance.choice((2, 3)))
        if mode: self.get("coins", self.game.remote[f"racemode_{mode}_prize_coins"], self.chance.choice((2, 3, 4)))
        elif self.open_races: self.open_races -= 1
        self.race_wins += 1
        if self.race_wins % 5 == 0: self.climb(self.race_wins // 5 - 1)

    def climb(self, step):
        first, later = self.game.race_steps
        prize = first[step] if step < len(first) else later[step % len(later)]
        if prize["type"] != "car": self.get(prize["type"], int(prize["value"]), 2)
        elif prize["value"] in self.cars: self.get("blueprints", 7, 2)
        else: self.get_car(prize["value"])

    # ---- Gifts

    def open_crate(self, crate):
        shares = {kind: self.game.remote[f"{crate}_{kind}_probability"] for kind in CRATES[crate]}
        if crate == "vip": shares["car"] = self.game.remote["vip_car_probability"]
        kind = self.chance.choices(list(shares), shares.values())[0]
        cars = [car for car in self.game.crate_cars if car not in self.cars]
        if kind == "car" and cars: return self.get_car(self.chance.choice(cars))
        if kind == "car": kind = "bp"
        self.get("blueprints" if kind == "bp" else kind, self.chance.choice(CRATES[crate][kind]), 2)

    def scratch(self):
        self.spend_time(MINUTES["card"])
        card = self.chance.choices(self.game.cards, [card["probability"] for card in self.game.cards])[0]
        if card["value"]: self.get("coins" if card["name"].startswith("Coins") else "blueprints", card["value"], 2)
        else: self.scratch()

    def watch_gifts(self):
        """Videos open the gift and each crate once, until the next free gift."""
        if self.watches(): self.get("coins", GIFT, 2)
        for crate in CRATES:
            if self.watches(self.game.remote[f"{crate}_crate_video_count"]): self.open_crate(crate)

    # ---- What nobody shall play for

    def restart(self):
        """A lesson again and again, only as far as belt and engine pay once more."""
        self.spend_time(MINUTES["restart"] + self.game.metres_for_belt / RIDE_SPEED)
        self.get("coins", BELT_AND_ENGINE)

    def only_watch(self):
        """A whole evening: soon there is nothing left that a video opens."""
        self.videos, begin = 1, self.clock
        self.watch_gifts()
        self.spend_time(max(begin + self.minutes - self.clock, 0))

    # ---- Shopping

    def next_car(self, kind): return next((offer for offer in self.game.priced[kind] if offer[1] not in self.cars), None)

    def buy_cars(self):
        """The cheapest of each currency as soon as it can be had."""
        for currency, (kind, _) in CURRENCIES.items():
            price, name = self.next_car(kind) or (0, None)
            if not name or price > self.purse[currency]: continue
            self.pay(currency, price)
            self.get_car(name)
            self.first_car = self.first_car or self.clock
        level, name = self.next_car("XP") or (0, None)
        if name and self.all_stars // 10 + 1 >= level: self.get_car(name)

    def decorate(self):
        """The cheapest paint, spoiler or other option, with a share of all he earns; the rest is saved for cars. But whoever got
        nothing new this evening doesn't save."""
        for currency in CURRENCIES:
            spare = self.purse[currency]
            if self.news: spare = min(spare, PLEASURES * self.earned[currency] - self.decorated[currency])
            price, option = next(((price, option) for paid_in, price, option in self.game.options if paid_in == currency
                                  and option[0] in self.cars and option not in self.options), (spare + 1, None))
            if price <= spare:
                self.options.add(option)
                self.news.append(option[1])
            elif currency == "keys" and not option and spare >= 1:
                price = self.game.remote["keys_unlock_scratch_card_count"]
                self.scratch()
            else: continue
            self.pay(currency, price)
            self.decorated[currency] += price

    # ---- An evening

    def play_evening(self, is_first):
        self.news, self.left = [], self.minutes * (1.5 if is_first else 1)
        self.open_crate("free")
        for _ in range(1 + self.minutes // self.game.remote["scratch_card_availability_timer"]): self.scratch()
        for currency in ("keys", "blueprints"):
            offer = self.game.remote[f"rewardvideo_{currency}_data"]
            if self.watches(offer["V"]): self.get(currency, offer["R"])
        self.watch_gifts()
        while self.left > 0:
            self.play()
            if self.records >= 10:
                self.records -= 10
                self.open_crate("vip")
            self.buy_cars()
        self.decorate()

    def play(self):
        is_free, is_done = self.level > self.game.remote["unlock_freedrive_level_no"], self.level > LESSONS
        mood = self.chance.random()
        if is_free and mood < (0.35 if is_done else 0.2): self.ride()
        elif is_free and mood < (0.4 if is_done else 0.25): self.cruise()
        elif self.open_races: self.race()
        elif is_free and mood < (0.65 if is_done else 0.3): self.race(2 if self.races > 0.6 else 1)
        else: self.drive_lesson()


class Life:
    """Of one player: what he has on each day."""
    def __init__(self, game, habits, seed):
        self.player = player = Player(game, habits, seed)
        self.curve, self.dull_evenings = {}, 0
        for day in range(1, DAYS[-1] + 1):
            if day == 1 or player.happens(player.evenings):
                player.play_evening(day == 1)
                self.dull_evenings += day <= 14 and not player.news
            self.curve[day] = {"minutes": player.clock, "cars": len(player.cars), "options": len(player.options),
                               "lessons": player.level - 1,
                               **{f"{currency} earned": player.earned[currency] for currency in CURRENCIES},
                               **{f"{currency} spent": player.spent[currency] for currency in CURRENCIES}}

    def longest_wait(self, key, since=1):
        """Days without more of it."""
        more = [day for day in range(since + 1, DAYS[-1] + 1) if self.curve[day][key] > self.curve[day - 1][key]]
        return max(later - day for day, later in zip([since, *more], [*more, DAYS[-1]]))


def print_curves(lives):
    for name, runs in lives.items():
        print(f"{name:20}" + "".join(f"{f'day {day}':>9}" for day in DAYS))
        for key in runs[0].curve[1]:
            print(f"  {key:18}" + "".join(f"{median(run.curve[day][key] for run in runs):9.0f}" for day in DAYS))
        print()


def coins_a_minute(game):
    ways = {"a lesson": Player.drive_lesson, "a ride": Player.ride, "stars": Player.cruise, "a race": Player.race,
            "Sunday Cup": lambda player: player.race(1), "City Cup": lambda player: player.race(2),
            "restarts": Player.restart, "only videos": Player.only_watch}

    def paid(habits, do):
        player = Player(game, habits)
        player.level = LESSONS + 1
        for _ in range(2000): do(player)
        return (player.earned["coins"] - player.spent["coins"]) / player.clock
    return {name: {way: paid(habits, do) for way, do in ways.items()} for name, habits in PLAYERS.items()}


def print_minutes(minutes):
    print(f"{'coins a minute':20}" + "".join(f"{way:>12}" for way in minutes["diligent"]))
    for name, paid in minutes.items():
        print(f"  {name:18}" + "".join(f"{coins:12.0f}" for coins in paid.values()))
    print()


def promises(lives, minutes):
    """Each with what the unluckiest run brings."""
    usual = [run for name, runs in lives.items() if name != "hopeless" for run in runs]
    everybody = usual + lives["hopeless"]

    first = [run.player.first_car or 9999 for run in everybody]
    yield ("a first car on the first evening", all(car <= run.curve[1]["minutes"] for car, run in zip(first, everybody)),
           f"after {max(first):.0f} minutes at the latest")
    dull = max(run.dull_evenings for run in everybody)
    yield "something new on every evening of the first two weeks", dull == 0, f"{dull} evenings without"
    wait = max(run.longest_wait("cars", 90) for run in usual)
    yield "a reason to come back after three months", wait <= 30, f"{wait} days until the next car"
    wait = max(run.longest_wait("cars") for run in everybody)
    yield "nobody stuck", wait <= 30, f"{wait} days until the next car, even for those who lose everything"
    waits = {currency: max(run.longest_wait(f"{currency} spent") for run in usual) for currency in CURRENCIES}
    best = max(max(paid.values()) / paid["a lesson"] for name, paid in minutes.items() if name != "hopeless")
    yield "lessons worth driving", best <= 1.25, f"nothing pays more than {best:.2f} times as much a minute"
    yield "no currency worthless", max(waits.values()) <= 30, f"days in which nothing was bought with it: {waits}"


def main():
    game = Game()
    lives = {name: [Life(game, habits, seed) for seed in range(RUNS)] for name, habits in PLAYERS.items()}
    print_curves(lives)
    minutes = coins_a_minute(game)
    print_minutes(minutes)
    results = list(promises(lives, minutes))
    for sentence, is_kept, worst in results: print("holds " if is_kept else "BROKEN", f"{sentence}: {worst}")
    sys.exit(not all(is_kept for _, is_kept, _ in results))


if __name__ == "__main__":
    main()
