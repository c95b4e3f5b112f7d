#!/usr/bin/env python3
"""Walks all rows from a new company on, in two seconds: what is asked for and can't be had, what is sold and has no use, and for what
"Where to find it" knows no place? Fails if there is any. Ask it after adding a thing, a recipe, a shelf or a draw.

It reads rows alone: whether somebody can walk to a field is another question."""

import collections
import json
import os
import sys
from pathlib import Path

ITEM, HERO, DRAW = 400, 350, 600  # GameResourceType
TICKET = 100000  # a draw's ticket is the thing with this number more
ANY_CARD = 69998  # of a hero whom the player chooses
MATERIALS, MEAL = range(25000, 30000), 24
RIGHT = {26104: "Captain Skupp's anchor has no use but to be had", 27401: "this stamp comes with deeds, and nobody is sent to those for a thing"}

os.chdir(Path(__file__).parent.parent / "content")
rows = {file.stem.replace("BalanceData", ""): json.loads(file.read_text()) for file in Path("data").glob("*.json")}
words = {text["key"].lower(): text["en"] for file in Path("text").glob("texts*.json") for text in json.loads(file.read_text()).get("texts", [])}
items, stages = rows["Item"], rows["Stage"]["stageDataMap"]
draws = {draw["gotchaId"]: draw for draw in rows["Gotcha"]["gotchas"]}


def thing_of(row):
    """What a reward gives, or a cost takes: (kind, which one)."""
    kind = row["type"]
    if kind == ITEM:
        return ITEM, row["item"].get("itemType", row["item"].get("type"))
    if kind == DRAW:
        return DRAW, row["gotcha"]["gotchaId"]
    if kind == HERO:
        return HERO, row["actor"].get("actor", row["actor"]).get("race")
    return kind, next((row[member] for member in ("raceAndCostume", "guildSquare", "guildMark", "guildOrnament") if member in row), 0)


# ---- every reward and every cost, with where it stands ----

REWARDED = {"point", "item", "actor", "gotcha", "raceAndCostume", "guildSquare", "guildMark", "guildOrnament"}
gives, takes = [], set()


def read(row, path):
    if isinstance(row, list):
        for i, one in enumerate(row):
            read(one, path + (i,))
    elif isinstance(row, dict):
        if "chance" in row and "type" in row and REWARDED & set(row):
            gives.append((thing_of(row), path, row))
            if "price" in row:
                takes.add(thing_of(row["price"]))
        elif row.get("op") == 1 and ("point" in row or "item" in row):
            takes.add(thing_of(row))
        else:
            for member, one in row.items():
                read(one, path + (member,))


def stages_in(row, is_stage=False):
    """Their numbers stand in members that are named after them."""
    if isinstance(row, list):
        return set().union(*(stages_in(one, is_stage) for one in row))
    if isinstance(row, dict):
        return set().union(*(stages_in(one, "stageid" in member.lower() or is_stage) for member, one in row.items() if member != "stageDataMap"))
    return {str(row)} & set(stages) if is_stage else set()


for table, content in rows.items():
    read(content, (table,))
fought = set().union(*map(stages_in, rows.values()))

# ---- ways: what one needs, and what one then has ----

ways, sold = [], set()
for thing, path, row in gives:
    table, member = path[:2]
    if member == "stageDataMap" and path[2] not in fought:
        continue
    if member == "couponDatas":  # letters come by themselves, other codes have to be told
        coupon = items[member][path[2]]
        if not coupon["isPublic"] and not coupon["type"].startswith("LETTER"):
            continue
    needs = set()
    if table == "Gotcha":
        own = rows[table][member][path[2]]
        needs = {(DRAW, (own if member == "gotchas" else own["gotchaData"])["gotchaId"])}
    elif member.startswith("cashShop"):
        needs = {"money"}
    elif member == "itemDisassembleMap":
        needs = {(ITEM, int(path[2]))}
    elif member in ("itemExchangeDatas", "alchemyDatas"):
        needs = {thing_of(cost) for cost in items[member][path[2]]["costs"]}
    elif "price" in row:
        needs = {thing_of(row["price"])}
    if "money" in needs or "price" in row:
        sold.add(thing)
    ways.append((needs, thing))
for recipe in items["itemCraftDatas"]:
    needs = {thing_of(cost) for cost in recipe["basicCosts"]}
    for made in [recipe["targetItemType"]] + recipe["selectableItemTypes"]:
        for old in recipe.get("customItemCostTypes") or [0]:
            ways.append((needs | ({(ITEM, old)} if old else set()), (ITEM, made)))
for number, row in items["itemDataMap"].items():
    ways.append(({(ITEM, int(number))}, ("kind", row["kindType"])))
for mix in items["itemMixDatas"]:
    for rarity in mix["rarityDatas"]:
        ways += [({("kind", mix["kindType"])}, (ITEM, made["x"])) for made in rarity["resultItemTypeAndChances"]]
for number, draw in draws.items():
    ways.append(({(ITEM, TICKET + number)}, (DRAW, number)))
    if draw["costs"]:
        ways.append(({thing_of(cost) for cost in draw["costs"]}, (DRAW, number)))
for beside in rows["Gotcha"]["specialGotchaBonusGroups"]:
    ways += [({(DRAW, beside["gotchaId"])}, (DRAW, bonus["gotchaId"])) for bonus in beside["bonusDatas"]]
for cheer in rows["RozoSupport"]["supportDatas"]:
    ways += [(set(), (DRAW, bonus["gotchaId"])) for bonus in cheer["accumBonusRewardDatas"]]


def walk(begin):
    have = set(begin)
    while new := {thing for needs, thing in ways if thing not in have and needs <= have}:
        have |= new
    return have


free, paid = walk([]), walk(["money"])

# ---- "Where to find it", as src/screens/*/*Locations.cpp look for places ----


def leads(wanted, rewards, takes_any_card=True, seen=None):
    """Whether one of them is it, also in a draw."""
    seen = set() if seen is None else seen
    for row in rewards or []:
        kind, which = thing_of(row)
        inside = which if kind == DRAW else which - TICKET if kind == ITEM else 0
        if inside in draws and inside not in seen:
            seen.add(inside)
            packs = [pack for table in ("table", "guaranteeTable") for pack in (draws[inside].get(table) or {}).get("groupPacks", [])]
            if any(leads(wanted, group["units"], True, seen) for pack in packs for group in pack["groups"]):
                return True
        if kind == ITEM and (which == wanted or takes_any_card and which == ANY_CARD and 60000 < wanted < ANY_CARD):
            return True
    return False


def stage_rewards(numbers):
    return [stages[str(number)]["rewardGens"] for number in numbers]


road = stage_rewards(point["stageId"] for point in rows["AdventureCoreData"]["pointDatas"] if point["areaId"] < 60 and point["pointType"] == "Field")
places = [table["products"] for shop in items["shopDatas"] for group in shop["groups"] for table in group["productCandidateTables"]]
places += [[{"type": DRAW, "gotcha": {"gotchaId": draw}} for group in rows["Gotcha"]["specialGotchaGroups"] for draw in group["gotchaIds"]]]
places += [rows["DailyReward"]["rewards"]]
places += stage_rewards(stage for kind in rows["Stage"]["missionSetDatas"] for mission in kind["missionDatas"] for stage in mission["stageIdsByDegree"])
places += stage_rewards(degree["stageId"] for manor in rows["ManorDefense"]["manors"] for degree in manor["degrees"])
places += [degree["rewards"] for raid in rows["Arena"]["raidCards"] for degree in raid["degrees"]]
for difficulty in (row for boss in rows["Arena"]["worldBossDatas"] for row in boss["difficulties"]):
    places += [difficulty["basicRewards"], *difficulty["exRewardsPerStep"]]
for pack in rows["SpecialQuest"]["questPacks"]:
    places += [pack["completeRewards"], *(quest["rewardGens"] for quest in pack["questRewardCandidates"])]
made = {thing for recipe in items["itemCraftDatas"] for thing in [recipe["targetItemType"], *recipe["selectableItemTypes"]]}
made |= {brew["itemType"] for brew in items["alchemyDatas"]}


def has_place(item):
    return item in made or any(leads(item, rewards, False) for rewards in road) or any(leads(item, rewards) for rewards in places)


# ---- what players see ----

book = {item for category in items["equipCollectionData"]["categories"] for tab in category["tabs"] for item in tab["tabItemTypes"]}
advised = {piece["x"] for hero in items["recommendedEquipDatas"] for piece in hero["recommEquipList"]}
known = [int(number) for number in items["itemDataMap"] if int(number) not in RIGHT]
asked = [item for item in known if item in book | advised or (ITEM, item) in takes]
useless = [item for item in known if (ITEM, item) not in takes]
found = {
    "asked for or shown in a book, and nobody can get it": [item for item in asked if (ITEM, item) not in paid],
    "asked for or shown in a book, and it has to be bought for money": [item for item in asked if (ITEM, item) in paid - free],
    "asked for, advised or shown in a book, and \"Where to find it\" is empty": [item for item in asked if not has_place(item)],
    "a material that can be had, and nothing takes it": [item for item in useless if item in MATERIALS and (ITEM, item) in paid],
    "a meal that is sold, and nobody eats it": [item for item in useless if items["itemDataMap"][str(item)]["kindType"] == MEAL and (ITEM, item) in sold],
}
for fault, things in found.items():
    for item in things:
        print(f"{item} {words.get(f'itemname_{item}', '')}: {fault}")
sys.exit(any(found.values()))
