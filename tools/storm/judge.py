"""Finds what went wrong in a run of ./dev storm, from the logs and records of its games and server."""
import collections
import json
import math
import re
import sqlite3

BALL = ["striker", "non_striker", "bowler", "shot", "result", "score", "wickets", "target"]
DAY = 24 * 60 * 60  # seconds
MAY_BE_AWAY = 45  # in a match
NOBODY = "0"  # as the loser
LONGEST_WAIT, LONGEST_WAIT_BEFORE_OVER = 40, 50  # for a game that missed the start of a ball, or of an over
ASKS_AGAIN = 8  # seconds until it repeats its question about that, if the question got lost, too
WICKET = 10
# A new player's coins, trophies and kit bags after the first match: one fee is paid, and a victory is rewarded once.
AFTER_DEFEAT, AFTER_VICTORY, WITHOUT_WINNER = (955, 0, 0), (1010, 30, 1), (1000, 0, 0)

STEPS, REVIEW = ", steps", ", a review"  # follow the balls of a match in which batters used them


def judge_run(folder, server_slept):
    """Returns how each match went, and what was wrong."""
    records = [matches(sorted(folder.glob(f"{name}?.json"))) for name in "ab"]
    messages = (folder / "messages.log").read_text()
    numbers, ends = [number_of(folder, name, messages) for name in "ab"], ends_on_server(messages)
    on_server = messages.split(" hub = ")  # by match
    how, wrong = [], [] if ends else ["no match has ended"]
    for i, end in enumerate(ends):
        told = {number: record[i] for number, record in zip(numbers, records) if i < len(record)}
        wrong += wrong_end(end, told, server_slept)
        # A player who is away when a match ends and then restarts the game gets no result.
        if len(told) == 1 and (end[0] == "played" or end[1] in told):
            wrong.append(f"only {' '.join(told)} has seen the end")
        words, faults = compare_balls(end, told)
        how.append(words + used_by_batters(on_server[i]))
        wrong += faults
        for record in told.values() if end[0] == "played" else []:
            wrong += wrong_sums(results_on_server(on_server[i]), record[-1])
    for name, number, own, other in zip("ab", numbers, records, records[::-1]):
        wrong += [f"{name} has seen {len(own)} matches end, not {len(ends)}"] if len(own) > len(ends) else []
        wrong += wrong_career(folder, name, number, own, other)
    return how or ["no result"], wrong


def judge_bot_match(folder, server_slept):
    """The same for a match against the server's bot. The server's list of balls is the truth."""
    messages, record = (folder / "messages.log").read_text(), matches(sorted(folder.glob("a?.json")))
    ends = ends_on_server(messages)
    if len(ends) != 1 or len(record) > 1:
        return ["no result"], [f"ended {len(ends)} times on the server, and {len(record)} times for the player"]
    if not record:  # the game was killed before it showed the result, which it has stored already
        return ["killed at the result of a match against a bot"], wrong_rewards(folder, AFTER_DEFEAT, AFTER_VICTORY)
    results, (reason, loser, _) = results_on_server(messages), ends[0]
    rewards = WITHOUT_WINNER if loser == NOBODY else AFTER_DEFEAT if loser == "1" else AFTER_VICTORY
    wrong = wrong_end(ends[0], {"1": record[0]}, server_slept) + wrong_players(record[0], results)
    wrong += long_waits(messages) + wrong_rewards(folder, rewards) + wrong_career(folder, "a", "1", record, [])
    wrong += wrong_sums(results, record[0][-1]) if reason == "played" else []
    return [f"{reason}, {sum(map(len, results))} balls against a bot{used_by_batters(messages)}"], wrong


def wrong_sums(results, last):
    """Whether the result that a player was shown is the sum of the server's balls."""
    wrong = []
    for innings, balls in enumerate(results):
        sums = sum(result for result in balls if result != WICKET), balls.count(WICKET)
        told = last["scores"][innings], last["wickets"][innings]
        wrong += [f"innings {innings}: the balls are {sums}, the result {told}"] if sums != told else []
    return wrong


def used_by_batters(messages):
    """Whether batters stepped across the crease, which a bot isn't told, and whether a review saved one."""
    return STEPS * (" hub < 14 " in messages) + REVIEW * bool(re.search(r' hub > 5 .*"IsReviewUsed":true', messages))


def results_on_server(messages):
    """The results of both innings, ball by ball: those before the last ball, and the last one's outcome."""
    results, starts = ([], []), re.split(r" hub > 5 rid=\d \d+ bytes ", messages)[1:]
    if starts:
        start = json.loads(starts[-1].split("\n")[0])
        for ball in start["Played"]:
            results[ball["Innings"]].append(ball["DeliveryResult"])
        if outcomes := re.findall(r' hub < 9 .*\{"msg":\["(\d+)"', starts[-1]):
            results[start["TargetScore"] > 0].append(int(outcomes[-1]))  # the first may repeat that of the ball before
    return results


def wrong_players(record, results):
    """Nobody who is out bats again, and nobody bowls two overs of an innings."""
    balls = {(line["innings"], line["over"], line["ball"]): line  # a ball without an outcome is bowled again
             for line in record if "result" in line and "innings" in line and "practice" not in line}
    wrong, out, bowled = [], set(), {}
    for (innings, over, ball), line in sorted(balls.items()):
        for role in ("striker", "non_striker"):
            if (innings, line[role]) in out:
                wrong.append(f"ball {innings, over, ball}: {role} {line[role]} is out")
        if line["striker"] == line["non_striker"]:
            wrong.append(f"ball {innings, over, ball}: {line['striker']} at both ends")
        if bowled.setdefault((innings, line["bowler"]), over) != over:
            wrong.append(f"ball {innings, over, ball}: {line['bowler']} bowls again")
        # The line is stale if its outcome got lost and the game was then killed twice in this ball.
        if results[innings][6 * over + ball:][:1] == [WICKET]:
            out.add((innings, line["striker"]))
    return wrong


def long_waits(messages):
    """Between two steps of a match, while the player is connected."""
    wrong, since, longest, questions = [], None, 0, 0
    for hours, minutes, seconds, what, begins_over in re.findall(
            r"^ (\d+):(\d+):([\d.]+) hub (< [1269]|> 5|> 10) rid=1 \d+ bytes "
            r'(\{"Over":\d,"CurrentBallsCompleted":0,)?', messages, re.M):
        if what == "< 6":
            questions += 1
            continue
        now = int(hours) * 3600 + int(minutes) * 60 + float(seconds)
        longest += ASKS_AGAIN * max(0, questions - 1)
        if since is not None and what not in ("< 1", "< 2") and (now - since) % DAY > longest:
            wrong.append(f"waited {(now - since) % DAY:.0f} s until {hours}:{minutes}:{seconds}")
        since = None if what == "> 10" else now
        longest, questions = LONGEST_WAIT_BEFORE_OVER if begins_over else LONGEST_WAIT, 0
    return wrong


def wrong_rewards(folder, *right):
    accounts = sqlite3.connect(next((folder / "cricket/.server").glob("*.accounts")))
    told = accounts.execute("SELECT coins, trophies, (SELECT COUNT(*) FROM chests WHERE rid = 1 AND kind >= 0)"
                            " FROM balances JOIN players USING(rid) WHERE rid = 1").fetchone()
    accounts.close()
    return [] if told in right else [f"coins, trophies and bags: {told} instead of {right}"]


def number_of(folder, name, messages):
    """The player's number on the server."""
    device = (folder / "cricket" / name / "device").read_text()[:6]
    return re.search(f'"Rid":([1-9]),"PlayerId":"","Deviceid":"{device}', messages)[1]


def matches(files):
    """The record of each match with a result, which is its last line. Each killed game leaves a file of its own."""
    found = [[]]
    for file in files:
        lines = [json.loads(line) for line in file.read_text().splitlines()]
        results = [line for line in lines if "won" in line or "nobody_won" in line or "key" in line and "practice" not in line]
        if len(found) > 1 and not found[-1] and results and "by_absence" in results[0]:
            found.pop()  # the game was killed before it showed the result, and gets it again
            results[0]["before"] = found[-1].pop()
        for line in lines:
            found[-1].append(line)
            if "won" in line or "nobody_won" in line:
                found.append([])
    return found[:-1]


def ends_on_server(messages):
    """For each match: why the server ended it, who lost, and the longest time that the loser can have been away, as the
    server counts whole seconds."""
    ends, heard, away = [], {}, collections.Counter()
    for hours, minutes, seconds, way, what, who in re.findall(
            r"^ (\d+):(\d+):([\d.]+) hub ([<=]) (\S+) rid=(-?\d+)", messages, re.M):
        now = int(hours) * 3600 + int(minutes) * 60 + float(seconds)
        for player in heard if way == "=" else [who] if what in ("1", "2") else []:
            away[player] += math.ceil((now - heard.get(player, now)) % DAY) + 1
        if way == "=":
            ends.append((what, who, min(away.values()) if who == NOBODY else away[who]))
            away.clear()
        else:
            heard[who] = now
    return ends


def wrong_end(end, told, server_slept):
    """Whether the server had a good reason to end the match, and both players were told the same."""
    reason, loser, away = end
    has_ball = any("result" in line and "practice" not in line for record in told.values() for line in record)
    is_right = {"played": has_ball, "unplayed": not has_ball, "unreachable": server_slept}.get(reason, away >= MAY_BE_AWAY)
    wrong = [] if is_right else [f"ended as {reason} rid={loser}, after an absence of {away} s"]
    for number, record in told.items():
        won = None if loser == NOBODY else loser != number
        wrong += [f"{number} was told {last}, but {loser} has lost" for last in (record[-1], record[-1].get("before"))
                  if last and last.get("won") != won]
    return wrong


def compare_balls(end, told):
    """Whether both players have seen the same balls, if the match was played to its end."""
    # A ball that got stuck is bowled again. A player who missed one, or its shot, gets the score. If the same ball was
    # bowled twice, it is unknown which of them the other side has seen, so it is left out.
    balls, wrong = [], []
    for record in told.values():
        played = [((line["innings"], line["over"], line["ball"], line["key"]), line)
                  for line in record if "result" in line and "innings" in line and "practice" not in line]
        times = collections.Counter(ball for ball, _ in played)
        balls.append({ball: line for ball, line in played if times[ball] == 1})
    words = f"{end[0]}, {' and '.join(str(len(each)) for each in balls)} balls"
    if end[0] != "played" or len(told) < 2:
        return words, wrong
    for ball in sorted(balls[0].keys() & balls[1].keys()):
        one, other = balls[0][ball], balls[1][ball]
        wrong += [f"ball {ball}: {what} {one[what]} and {other[what]}"
                  for what in BALL if what in one and what in other and one[what] != other[what]]
    a, b = (record[-1] for record in told.values())
    return words, wrong + [f"{what} {a[what]} and {b[what]}" for what in ("scores", "wickets") if a[what] != b[what]]


def bats_first(record):
    ball = next((line for line in record if "ready" in line and "innings" in line and "practice" not in line), None)
    return ball and ball["innings"] ^ (ball["ready"].split("|")[1][0] == "1")


def wrong_career(folder, name, number, own, other):
    """Checks that the career on the server is the sum of the player's scores."""
    score = collections.Counter()
    for i, record in enumerate(own):
        last = record[-1]
        if "won" not in last:
            continue
        first = bats_first(record)
        if first is None and i < len(other):
            first = not bats_first(other[i])
        score.update(matches=1, wins=last["won"], runs=last["scores"][not first], runs_given=last["scores"][bool(first)],
                     wickets=last["wickets"][bool(first)])
    if not score:
        return []
    accounts = sqlite3.connect(next((folder / "cricket/.server").glob("*.accounts")))
    told = accounts.execute(f"SELECT {', '.join(score)} FROM statistics WHERE rid = {number}").fetchone()
    accounts.close()
    # If a player stayed away, the score lacks the ball that was in the air.
    in_the_air = 6 * sum("by_absence" in record[-1] for record in own)
    agrees = all(scored <= had <= scored + in_the_air for had, scored in zip(told, score.values()))
    return [] if agrees else [f"career of {name}: {told}, but {dict(score)}"]
