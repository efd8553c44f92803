"""Lays out ten years of festivals, seasons and offers, and writes the quests that belong to no board.

People edit the .ini and .csv files beside this script, then run `python3 tools/calendar/build.py`.
Every dated thing has a name, a store product and texts of its own: the game finds them by name,
and what a player saved last year must not be taken for this year's.
"""
import csv
import datetime
import io
import pathlib
import sys

HERE = pathlib.Path(__file__).parent
sys.path.insert(0, str(HERE.parent / 'content'))
from boards import label_of  # noqa: E402
from tables import DATA, read_rows, read_sections, save  # noqa: E402

YEARS = range(2026, 2038)
DAY = 86400


def write(path, header, rows):
    """Cells go out as they are: in some columns "-" is a name and only an empty cell means nothing."""
    out = io.StringIO()
    writer = csv.writer(out, lineterminator='\n')
    if header:
        writer.writerow(header.split())
    writer.writerows(rows)
    save(DATA / f'{path}.csv', out.getvalue())


def day(date):
    return f'{date.day}.{date.month}.{date.year}'


def preset(number, name, description, picture, price, money='-', reward='-', limit=0, ribbon='-'):
    store_id = f'purrfold.{name}'
    return (number, store_id, description, picture, price, 'USD', money or '-', reward, ribbon, '-', 'cons', 0, 'false',
            'true', limit, store_id)


class Texts:
    """Texts that dated things share: (key, the key whose text it repeats)."""
    rows = []

    @classmethod
    def repeat(cls, name, **sources):
        cls.rows += [(f'{name}_{key}', source) for key, source in sources.items()]


FIRST_FESTIVAL = datetime.date(2026, 1, 8)


def first_day(theme):
    date, month, year = map(int, theme['since'].split('.'))
    return datetime.date(year, month, date)


def whose_turn(themes, day, last):
    """The one that has rested longest: a new festival changes no turn before its first day."""
    theme = min((theme for theme in themes if first_day(theme) <= day), key=lambda theme: last.get(theme[''], 0))
    last[theme['']] = day.toordinal()
    return theme


def festivals():
    """Every second Thursday one is announced; it begins the next day and ends ten days later. They take turns."""
    themes = read_sections(HERE / 'festivals.ini')
    last = {}
    track = read_rows(HERE / 'festival_track.csv')
    events, presets, goods = [], [], []
    in_year, announced = {}, FIRST_FESTIVAL
    while announced.year in YEARS:
        theme = whose_turn(themes, announced, last)
        key, year = theme[''], announced.year
        number = in_year[year] = in_year.get(year, 0) + 1
        name, store = f'{key}_{year}_{number}', 10000 + (year - 2000) * 100 + number
        prizes = {'PRIZE': theme['prize'], 'GRAND_PRIZE': theme['grand_prize']}
        free, premium = ('\n'.join(f'{row["points"]}:{prizes.get(row[kind], row[kind])}' for row in track)
                         for kind in ('free', 'premium'))
        money, scene = f'festival_{key}_money', f'festival_{key}'
        events.append((name, theme['island'], day(announced + datetime.timedelta(1)),
                       day(announced + datetime.timedelta(11)), day(announced), 3, 10, money, theme['picture'],
                       theme['colour'], scene, theme['picture'], store, free, premium, 3, 'gems:20', 'gems:10', 'gems:5',
                       'gems:40', 'gems:10'))
        presets.append(preset(store, f'festival.{year}.{number}', 'preset_festival', theme['picture'], 4.99))
        goods.append((f'{name}_currency_3000', money, money, f'event_point:{name}:10', 'festival_points_desc',
                      theme['colour'], '-'))
        text = f'festival_{key}_desc'
        Texts.repeat(name, title=f'festival_{key}_title', desc=text, announce_desc=text,
                     announce_desc_title='festival_soon', currency_3000_title=money,
                     currency_3000_description='festival_points_desc', shop_title='festival_shop')
        announced += datetime.timedelta(14)
    write('events', 'name level start end announce stars cat_power currency_picture camp_picture timer_colour '
          'announce_picture prize_picture preset free_track premium_track doubled spin_cost next_spin_cost '
          'spin_cost_growth top_spin_cost bring_home_cost', events)
    return presets, goods


PREVIEW = '''
gold SHOWCASE cat_{gold_cat} {picture} season_main_prize
gold COIN season_coins_gold coin_4 season_at_once
gold STONE season_stones_gold moonstone_3 season_at_once
gold BOOSTER cat_speed_name booster_cat_speed season_boost
gold - gems gem_3 season_gems_gold
gold - item_chest_3 chest_3 type_chests_desc
gold - item_sweet_6 sweet_6 type_sweet_desc
gold - item_fish_5 fish_5 type_fish_desc
gold - item_chest_2 chest_2 type_chests_desc
gold INFO cat_{gold_cat} {picture} season_main_prize
platinum SHOWCASE cat_{platinum_cat} {picture} season_main_prize
platinum COIN season_coins_platinum coin_5 season_at_once
platinum STONE season_stones_platinum moonstone_3 season_at_once
platinum BOOSTER cat_speed_name booster_cat_speed season_boost
platinum BOOSTER player_max_money_name booster_player_max_money season_boost
platinum BOOSTER player_power_name booster_player_power season_boost
platinum - gems gem_4 season_gems_platinum
platinum - item_chest_cat chest_cat type_chests_desc
platinum - item_toy_5 toy_5 type_toy_desc
platinum INFO cat_{platinum_cat} {picture} season_main_prize
upgrade SHOWCASE cat_{platinum_cat} {picture} season_main_prize
upgrade COIN season_coins_gold coin_4 season_at_once
upgrade STONE season_stones_gold moonstone_3 season_at_once
upgrade BOOSTER player_max_money_name booster_player_max_money season_boost
upgrade BOOSTER player_power_name booster_player_power season_boost
upgrade - gems gem_4 season_gems_platinum
upgrade - item_chest_cat chest_cat type_chests_desc
upgrade - item_toy_5 toy_5 type_toy_desc
upgrade - item_carrot_3 carrot_3 item_carrot_3_desc
upgrade INFO cat_{platinum_cat} {picture} season_main_prize
'''


# Of the gold pass and of the platinum one, in percent. Only a price that is lower than it was has any.
DISCOUNTS = (0, 0)


def seasons():
    themes = read_sections(HERE / 'seasons.ini')
    track = read_rows(HERE / 'season_track.csv')
    starts = []
    for year in (YEARS[0] - 1, *YEARS):
        for theme in themes:
            date, month = map(int, theme['start'].split('.'))
            starts.append((datetime.date(year, month, date), theme))
    starts.sort(key=lambda start: start[0])
    records, previews, bound, quests, presets = [], [], [], [], []
    # One quest that a young camp can't do would stop its whole season.
    late = {row['aim'] for row in read_rows(HERE / 'daily.csv') if 'cat_power' in row['needs']}
    for (start, theme), (end, _) in zip(starts, starts[1:]):
        if end <= datetime.date(YEARS[0], 1, 1):
            continue
        key, name = theme[''], f'{theme[""]}_{start.year}'
        number = 20000 + (start.year - 2000) * 100 + start.month
        records.append((name, day(start), day(end), 25, 10, f'season_{key}_desc', number, number + 20, number + 40,
                        theme['picture'], theme['icon'], f'season_{key}', '-', '-', '-', '-', *DISCOUNTS))
        for offset, kind, price, money in ((0, 'gold', 6.99, 'gems:100\ncoins:2500\nstones:50'),
                                           (20, 'platinum', 11.99, 'gems:250\ncoins:5000\nstones:100'),
                                           (40, 'upgrade', 5.99, 'gems:150\ncoins:2500\nstones:50')):
            presets.append(preset(number + offset, f'season.{kind}.{start.year}.{start.month}', f'preset_season_{kind}',
                                  theme['picture'], price, money, f'meta_pass_{kind}', ribbon='hit'))
        for line in PREVIEW.strip().splitlines():
            view, kind, title, picture, text = line.format(**theme).split()
            # The showcase sets a text before the title. That of money is whole: its noun follows its number.
            before = '' if kind in ('COIN', 'STONE') else text
            previews.append((name, view, kind.lower(), 0, title, picture, text, picture, before))
        prizes = {'GOLD_CAT': f'campcat_{theme["gold_cat"]}', 'PLATINUM_CAT': f'campcat_{theme["platinum_cat"]}'}
        for row, line in zip(track, theme['quests'].splitlines(), strict=True):
            aim, count, picture = line.split()
            if aim in late:
                sys.exit(f'seasons.ini: {key} asks for {aim}, which not every camp can do')
            quest = f'{name}_{row["quest"]}'
            bound.append((name, quest, *(prizes.get(row[kind], row[kind]) for kind in ('free', 'gold', 'platinum')),
                          9 * (int(row['quest']) - 1)))
            quests.append(Quest(quest, aim, count, picture, title=f'season_{key}_quest_{row["quest"]}',
                                skip=f'gems:{10 + 2 * int(row["quest"])}'))
        Texts.repeat(name, title=f'season_{key}_title', announce_desc=f'season_{key}_desc',
                     announce_desc_title='season_soon', subscription_title='season_next_quest', buy_desc_top='season_buy',
                     not_available='season_not_available')
    write('Seasons/seasons', 'name start end cat_power stars description gold_preset platinum_preset upgrade_preset '
          'intro_picture icon window_picture unused1 unused2 unused3 unused4 gold_sale platinum_sale', records)
    write('Seasons/season_rewards_preview', 'season pass kind cat_power title picture text showcase_picture showcase_text',
          previews)
    write('Seasons/season_quests', 'season quest free_reward gold_reward platinum_reward day', bound)
    write_quests('Seasons', quests)
    return presets


def offers():
    sections = [(*s[''].split(), s) for s in read_sections(HERE / 'offers.ini')]
    weekends = [(name, s) for kind, name, s in sections if kind == 'weekend']
    fair = [(name, s) for kind, name, s in sections if kind == 'fair']
    records = [tuple(row.values()) for row in read_rows(HERE / 'offers.csv')]
    showcases, presets = [], []

    def offer(number, name, key, s, seconds, start):
        title, text = f'offer_{key}_title', f'offer_{key}_desc'
        records.append((name, title, text, s['picture'], number, seconds, start, 'false', 0, '', 0, '', ''))
        presets.append(preset(number, f'offer.{name}', text, s['picture'], s['price'], s['money'], s['reward'],
                              s.get('limit', 1)))

    def showcase(number, name, days, start):
        names = []
        for index, (key, s) in enumerate(fair, 1):
            names.append(f'fair_{key}_{name}')
            offer(number + index, names[-1], f'fair_{key}', s, 0, '')
        showcases.append((f'fair_{name}', 'fair_title', 'fair_desc', '\n'.join(names), '-', '-', 0, days * DAY, 'market_3',
                          start))

    showcase(65000, 'welcome', 4, '')  # a quest of the first days brings it
    turn = 0
    for year in YEARS:
        for month in range(1, 13):
            for first, other in ((8, 0), (22, 3)):  # the second and the fourth Friday
                friday = next(d for d in (datetime.date(year, month, first + n) for n in range(7)) if d.weekday() == 4)
                key, s = weekends[(turn + other) % len(weekends)]
                offer(30000 + (year - 2000) * 100 + month + 20 * bool(other), f'{key}_{year}_{month}', key, s, 3 * DAY,
                      day(friday))
            turn += 1
            if month % 3 == 2:
                showcase(40000 + (year - 2000) * 1000 + month * 10, f'{year}_{month}', 7, day(datetime.date(year, month, 20)))
    write('special_offers', 'name title description picture preset seconds start event buy_cooldown buy_bonus end_cooldown '
          'end_bonus chain', records)
    write('offers_showcase', 'id title description offers card_picture background purchases seconds picture start', showcases)
    return presets


class Quest:
    def __init__(self, name, aim, count, picture, title, text='', reward='', group='', skip='', complete=False,
                 condition='', hint='', hidden=False):
        self.name, self.aim, self.count, self.picture = name, aim, count, picture
        self.title, self.text = title, text
        self.reward, self.group, self.skip, self.complete, self.condition = reward, group, skip, complete, condition
        self.hint, self.hidden = hint, hidden


VOCABULARY = {row['aim']: row for row in read_rows(HERE / 'aims.csv')}


def write_quests(folder, quests):
    """Quests that ask for the same thing share their aim."""
    aims, rows, marks = {}, [], {}
    for quest in quests:
        kind, _, item = quest.aim.partition(':')
        if item:
            code, cells = 'have_tag' if item.endswith('+') else 'have', [item, quest.count]
            item = item.removesuffix('+')
            text = f'aim_own_{item}'
            Texts.rows.append((text, f'aim_have {label_of(item)}'))
        else:
            word = VOCABULARY[kind]
            code, text = word['code'], '' if quest.hidden else f'aim_{kind}'
            cells = word['cells'].format(n=quest.count).split()
        aim = f'{kind}_{item or quest.picture}_{quest.count}'
        mark = f'{aim}_mark'
        if quest.hint:
            how, _, target = quest.hint.partition('=')
            marks.setdefault(mark, (mark, target, how, len(marks), 0, 0))
        mark = mark if mark in marks else '-'
        aims[aim] = (aim, code, text, quest.picture, mark, '-', '-', *cells, *['-'] * (3 - len(cells)))
        rows.append((quest.name, quest.group, quest.title, quest.text or text, quest.picture, 'auto', aim,
                     quest.reward or '-', '-', 'true', str(quest.complete).lower(), 'false', str(quest.hidden).lower(), quest.condition or '-', 0,
                     quest.skip or '-'))
    write(f'{folder}/quest_aims'.lstrip('/'), None, aims.values())
    write(f'{folder}/quest_marks'.lstrip('/'), None, marks.values())
    write(f'{folder}/quests'.lstrip('/'), None, rows)


def daily():
    rows = read_rows(HERE / 'daily.csv')
    write_quests('Daily', [Quest(r['name'], r['aim'], r['count'], r['picture'], f'aim_{r["aim"]}', reward=r['reward'],
                                complete=True)
                           for r in rows])
    write('Daily/daily_quests', 'name type weight condition', [
        (r['name'], r['type'], r['weight'],
         '||'.join(f'user.dq_day_number={d}' + (f'&&{r["needs"]}' if r['needs'] else '') for d in r['days'].split()))
        for r in rows])


def guide():
    """They say nothing: a hand leads whoever plays for the first time."""
    return [Quest(r['name'], r['aim'], r['count'], r['picture'], '', hint=r['hint'], complete=True, hidden=True,
                  condition='!user.camp_enabled=true')
            for r in read_rows(HERE / 'guide.csv')]


def story():
    """Offered at home alone: what the last island before it brings doesn't count."""
    write_quests('', guide() + [Quest(r['name'], r['aim'], r['count'], r['picture'], f'quest_{r["name"]}',
                                      f'quest_{r["name"]}_desc', r['reward'], r['group'], r['skip_cost'], hint=r['hint'],
                                      condition='user.camp_enabled=true&&prep.is_camp')
                                for r in read_rows(HERE / 'story.csv')])


def main():
    festival_presets, goods = festivals()
    presets = festival_presets + seasons() + offers()
    daily()
    story()
    base = read_rows(HERE / 'presets.csv')
    write('presets', ' '.join(base[0]), [tuple(row.values()) for row in base] + presets)
    base = read_rows(HERE / 'goods.csv')
    write('goods', ' '.join(base[0]), [tuple(row.values()) for row in base] + goods)
    out = io.StringIO()
    csv.writer(out, lineterminator='\n').writerows([('key', 'same_as'), *Texts.rows])
    save(HERE.parent / 'texts' / 'repeated.csv', out.getvalue())


main()
