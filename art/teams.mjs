/*
 * Turns a compact text table of teams into records, and a record into the recipe of a balloon
 * picture. Each row becomes a record with an output path built from its group and the team's full
 * name, and `balloon` takes the short name and two colours from such a record. The recipe is plain
 * data made of SVG layers on a field of 100 by 100, with the lettering's colour chosen by how
 * light the balloon is. Records are built once, when the module loads, so a malformed row shows up
 * in the exported list or when its balloon is made.
 */
import { letters } from './draw/letters.mjs';
import { flat } from './skies.mjs';

// Each team's balloon: its colours and a short name in Murn's own lettering.
const TEAMS = {
  nfl: `San Francisco 49ers|SF|#AA0000|#B3995D
Chicago Bears|CHI|#0B162A|#C83803
Cincinnati Bengals|CIN|#FB4F14|#000000
Buffalo Bills|BUF|#00338D|#C60C30
Denver Broncos|DEN|#FB4F14|#002244
Cleveland Browns|CLE|#311D00|#FF3C00
Tampa Bay Buccaneers|TB|#D50A0A|#34302B
Arizona Cardinals|ARI|#97233F|#FFB612
Los Angeles Chargers|LAC|#0080C6|#FFC20E
Kansas City Chiefs|KC|#E31837|#FFB81C
Indianapolis Colts|IND|#002C5F|#A2AAAD
Washington Commanders|WAS|#5A1414|#FFB612
Dallas Cowboys|DAL|#003594|#869397
Miami Dolphins|MIA|#008E97|#FC4C02
Philadelphia Eagles|PHI|#004C54|#A5ACAF
Atlanta Falcons|ATL|#A71930|#000000
New York Giants|NYG|#0B2265|#A71930
Jacksonville Jaguars|JAX|#006778|#D7A22A
New York Jets|NYJ|#125740|#FFFFFF
Detroit Lions|DET|#0076B6|#B0B7BC
Green Bay Packers|GB|#203731|#FFB612
Carolina Panthers|CAR|#0085CA|#101820
New England Patriots|NE|#002244|#C60C30
Las Vegas Raiders|LV|#22262B|#A5ACAF
Los Angeles Rams|LAR|#003594|#FFA300
Baltimore Ravens|BAL|#241773|#9E7C0C
New Orleans Saints|NO|#A28D5B|#101820
Seattle Seahawks|SEA|#002244|#69BE28
Pittsburgh Steelers|PIT|#24282D|#FFB612
Houston Texans|HOU|#03202F|#A71930
Tennessee Titans|TEN|#4B92DB|#0C2340
Minnesota Vikings|MIN|#4F2683|#FFC62F`,
  nba: `Philadelphia 76ers|PHI|#006BB6|#ED174C
Milwaukee Bucks|MIL|#00471B|#EEE1C6
Chicago Bulls|CHI|#CE1141|#000000
Cleveland Cavaliers|CLE|#860038|#FDBB30
Boston Celtics|BOS|#007A33|#BA9653
LA Clippers|LAC|#C8102E|#1D428A
Memphis Grizzlies|MEM|#5D76A9|#12173F
Atlanta Hawks|ATL|#E03A3E|#C1D32F
Miami Heat|MIA|#98002E|#F9A01B
Charlotte Hornets|CHA|#1D1160|#00788C
Utah Jazz|UTA|#002B5C|#F9A01B
Sacramento Kings|SAC|#5A2D81|#8A949B
New York Knicks|NYK|#006BB6|#F58426
Los Angeles Lakers|LAL|#552583|#FDB927
Orlando Magic|ORL|#0077C0|#C4CED4
Dallas Mavericks|DAL|#00538C|#B8C4CA
Brooklyn Nets|BKN|#22262B|#FFFFFF
Denver Nuggets|DEN|#0E2240|#FEC524
Indiana Pacers|IND|#002D62|#FDBB30
New Orleans Pelicans|NOP|#0C2340|#C8102E
Detroit Pistons|DET|#C8102E|#1D42BA
Toronto Raptors|TOR|#CE1141|#000000
Houston Rockets|HOU|#CE1141|#C4CED4
San Antonio Spurs|SAS|#33393F|#C4CED4
Phoenix Suns|PHX|#1D1160|#E56020
Oklahoma City Thunder|OKC|#007AC1|#EF3B24
Minnesota Timberwolves|MIN|#0C2340|#78BE20
Portland Trail Blazers|POR|#E03A3E|#000000
Golden State Warriors|GSW|#1D428A|#FFC72C
Washington Wizards|WAS|#002B5C|#E31837`,
  mlb: `Los Angeles Angels|LAA|#BA0021|#003263
Houston Astros|HOU|#002D62|#EB6E1F
Athletics|ATH|#003831|#EFB21E
Toronto Blue Jays|TOR|#134A8E|#E8291C
Atlanta Braves|ATL|#CE1141|#13274F
Milwaukee Brewers|MIL|#12284B|#FFC52F
St. Louis Cardinals|STL|#C41E3A|#0C2340
Chicago Cubs|CHC|#0E3386|#CC3433
Arizona Diamondbacks|ARI|#A71930|#E3D4AD
Los Angeles Dodgers|LAD|#005A9C|#EF3E42
San Francisco Giants|SF|#FD5A1E|#27251F
Cleveland Guardians|CLE|#00385D|#E50022
Seattle Mariners|SEA|#0C2C56|#005C5C
Miami Marlins|MIA|#00A3E0|#EF3340
New York Mets|NYM|#002D72|#FF5910
Washington Nationals|WSH|#AB0003|#14225A
Baltimore Orioles|BAL|#DF4601|#27251F
San Diego Padres|SD|#2F241D|#FFC425
Philadelphia Phillies|PHI|#E81828|#002D72
Pittsburgh Pirates|PIT|#27251F|#FDB827
Texas Rangers|TEX|#003278|#C0111F
Tampa Bay Rays|TB|#092C5C|#8FBCE6
Boston Red Sox|BOS|#BD3039|#0C2340
Cincinnati Reds|CIN|#C6011F|#000000
Colorado Rockies|COL|#333366|#C4CED4
Kansas City Royals|KC|#004687|#BD9B60
Detroit Tigers|DET|#0C2340|#FA4616
Minnesota Twins|MIN|#002B5C|#D31145
Chicago White Sox|CWS|#27251F|#C4CED4
New York Yankees|NYY|#0C2340|#C4CED3`,
  kbo: `Doosan Bears|DOO|#131230|#ED1C24
Hanwha Eagles|HAN|#FC4E00|#07111F
Kia Tigers|KIA|#EA0029|#06141F
Kiwoom Heroes|KIW|#570514|#B07F4A
KT Wiz|KT|#24262B|#EB1C24
LG Twins|LG|#C30452|#000000
Lotte Giants|LOT|#041E42|#D00F31
NC Dinos|NC|#315288|#AF917B
Samsung Lions|SAM|#074CA1|#C0C0C0
SSG Landers|SSG|#CE0E2D|#FFB81C`,
  ucl: `AC Milan|ACM|#FB090B|#000000
Arsenal FC|ARS|#EF0107|#063672
Aston Villa FC|AVL|#670E36|#95BFE5
Atalanta BC|ATA|#1E71B8|#000000
Club Atlético de Madrid|ATM|#CB3524|#262F61
FC Barcelona|BAR|#A50044|#004D98
Bayer 04 Leverkusen|B04|#E32221|#000000
FC Bayern München|BAY|#DC052D|#0066B2
Sport Lisboa e Benfica|BEN|#E83030|#FFFFFF
Bologna FC 1909|BOL|#1A2F48|#A21C26
Stade Brestois 29|SB|#ED1C24|#FFFFFF
Celtic FC|CEL|#018749|#FFFFFF
Club Brugge KV|BRU|#0078BF|#000000
FK Crvena zvezda|CZV|#E31B23|#FFFFFF
GNK Dinamo Zagreb|DZG|#0F4DA2|#FFFFFF
BV Borussia 09 Dortmund|BVB|#FDE100|#000000
Feyenoord Rotterdam|FEY|#E2001A|#000000
Girona FC|GIR|#CD2534|#FFFFFF
FC Internazionale Milano|INT|#010E80|#000000
Juventus FC|JUV|#24262B|#FFFFFF
Lille OSC|LIL|#E01E13|#20325F
Liverpool FC|LIV|#C8102E|#00B2A9
Manchester City FC|MCI|#6CABDD|#1C2C5B
AS Monaco FC|MON|#E63031|#FFFFFF
Paris Saint-Germain FC|PSG|#004170|#DA291C
PSV Eindhoven|PSV|#ED1C24|#FFFFFF
RB Leipzig|RBL|#DD0741|#001F47
FC Red Bull Salzburg|SAL|#D50A38|#FFCC00
Real Madrid CF|RMA|#F3F3F6|#FEBE10
FK Shakhtar Donetsk|SHA|#F58220|#000000
ŠK Slovan Bratislava|SLO|#0098DB|#FFFFFF
AC Sparta Praha|SPA|#A12B2F|#FFD400
Sporting CP|SCP|#008057|#FFFFFF
SK Sturm Graz|STU|#24262B|#FFFFFF
BSC Young Boys|YB|#FFD800|#000000`,
  cdl: `FaZe Vegas|FAZ|#E43D30|#17191F
Boston Breach|BOS|#02FF5B|#17191F
Carolina Royal Ravens|CRR|#0083C1|#17191F
Los Angeles Thieves|LAT|#E1261C|#17191F
Miami Heretics|MIA|#F2723B|#17191F
OpTic Texas|TEX|#92C951|#17191F`,
  cs2: `3DMAX|3DM|#2A4BD7|#FFFFFF
9z|9Z|#7D3CDB|#17191F
Astralis|AST|#F0002D|#FFFFFF
BetBoom Team|BB|#E5233B|#17191F
BIG|BIG|#22262B|#C4CED4
Complexity|COL|#1E5BD8|#17191F
ENCE|ENC|#C8A45C|#17191F
Eternal Fire|EF|#D8262C|#F7A823
Team Falcons|FLC|#0DA15C|#17191F
FaZe Clan|FAZ|#E43D30|#FFFFFF
HEROIC|HER|#E31B3F|#17191F
The MongolZ|MGZ|#E7B43A|#17191F
MOUZ|MOUZ|#E0142B|#17191F
paiN Gaming|PNG|#22262B|#E33333
Team Spirit|TS|#3C4653|#C4CED4
VirtusPro|VP|#FF6A13|#17191F`,
  vcl: `2GAME Esports|2G|#F26B21|#17191F
Akave Esports|AKV|#6941C6|#FFFFFF
Anyone's Legend|AL|#D6203A|#17191F
Crazy Raccoon|CR|#E5262A|#FFFFFF
Gentle Mates|M8|#F08AB5|#17191F
Joblife|JL|#3E6BE0|#FFD34D
M80|M80|#1FB58F|#17191F
Nongshim RedForce|NS|#DE2027|#FFFFFF
SuperMassive Blaze|SMB|#1D2D5C|#F05A28
The Guard|TGD|#3F2A82|#C4CED4`,
  vct: `100 Thieves|100|#DD2222|#17191F
All Gamers|AG|#D9272E|#F3C04B
Apeks|APK|#E8B93E|#17191F
BBL Esports|BBL|#C9A24D|#17191F
Bleed Esports|BLD|#C81D33|#17191F
Bilibili Gaming|BLG|#2AA7DF|#FFFFFF
Cloud9|C9|#00A9E0|#FFFFFF
DetonatioN FocusMe|DFM|#2470C9|#17191F
Dragon Ranger Gaming|DRG|#C63B2F|#E9B44C
DRX|DRX|#2F5BEA|#17191F
EDward Gaming|EDG|#22262B|#C4CED4
Evil Geniuses|EG|#1C2B4A|#C4CED4
Fnatic|FNC|#FF5900|#17191F
FunPlus Phoenix|FPX|#E4002B|#17191F
FURIA|FUR|#22262B|#FFFFFF
FUT Esports|FUT|#E01F2D|#FFFFFF
G2 Esports|G2|#2B2F36|#EE3D23
Gen.G|GEN|#AA8A00|#17191F
GIANTX|GX|#3557E6|#17191F
Global Esports|GE|#1B4F9C|#E5352D
Team Heretics|TH|#C9A14A|#17191F
JD Gaming|JDG|#C8102E|#FFFFFF
Karmine Corp|KC|#1A6BD8|#17191F
Movistar KOI|KOI|#6E3FF0|#17191F
KRÜ Esports|KRU|#EC2D8C|#17191F
Leviatán Esports|LEV|#6FB7EA|#17191F
LOUD|LOUD|#1FC84B|#17191F
MIBR|MIBR|#2B2F36|#C4CED4
Natus Vincere|NAVI|#F7D31E|#17191F
Nova Esports|NOVA|#7B3FE4|#F3C04B
NRG|NRG|#F2552C|#17191F
Paper Rex|PRX|#B4399C|#17191F
Sentinels|SEN|#CE0037|#17191F
Talon Esports|TLN|#E12D39|#17191F
Team Liquid|TL|#12305C|#9FC5EA
Team Secret|TS|#33373D|#C4CED4
TEC Esports|TEC|#1FA0A8|#17191F
Trace Esports|TE|#4356C9|#F08A3C
TYLOO|TYL|#D5202B|#F3C04B
Team Vitality|VIT|#F5D90A|#17191F
Wolves Esports|WOL|#F29A2E|#17191F
ZETA DIVISION|ZETA|#33373D|#FFFFFF`,
};

/**
 * Tells whether a colour is light enough to need dark lettering. The three channels are weighed by
 * how bright they look to the eye, green most and blue least, on a scale from 0 to 255. #92C951
 * gives about 171 and counts as pale, while #6CABDD gives about 158 and does not. The colour must
 * have six digits: a short form such as #fff would be read as 0x000fff, a dark blue, and come out
 * as not pale.
 */
function pale(hex) {
  const value = Number.parseInt(hex.slice(1), 16);
  return 0.299 * (value >> 16) + 0.587 * ((value >> 8) & 255) + 0.114 * (value & 255) > 165;
}

/**
 * Builds three layers, in this order: the knot, the body, and the letters. The knot's top at 84
 * lies inside the body, which ends at 87, so no gap opens between them; its stroke has the fill's
 * own colour and only rounds the corners. The body is clipped to the balloon's outline, with `alt`
 * filling the part below a curve that sags from 62 at the edges of the field to 70 in the middle.
 * Both colours are needed, while other keys of a team record, such as `team`, are ignored.
 */
export function balloon({ name, color, alt, width = 192 }) {
  // Judged by the main colour alone, as `alt` has no say: Real Madrid's #F3F3F6 gets dark letters,
  // Arsenal's #EF0107 white ones.
  const ink = pale(color) ? '#17233A' : '#FFFFFF';
  return {
    draw: 'puff',
    width,
    pad: 0.02,
    layers: [
      {
        art: flat(
          `<path d="M45 93Q50 90 55 93L52.5 84H47.5Z" fill="${color}" stroke="${color}" stroke-width="3" stroke-linejoin="round"/>`,
        ),
        round: 0.02,
      },
      {
        art: flat(
          `<clipPath id="b"><path d="M50 2C75 2 90 21 90 43C90 66 70 87 50 87S10 66 10 43C10 21 25 2 50 2Z"/></clipPath><g clip-path="url(#b)"><path fill="${color}" d="M0 0H100V100H0Z"/><path fill="${alt}" d="M0 62Q50 78 100 62V100H0Z"/></g>`,
        ),
        round: 0.15,
        gloss: 0.85,
      },
      {
        art: flat(letters(name, { x: 50, y: 39, width: 58, height: 25, color: ink, weight: 2.3 })),
        round: 0.01,
        cast: 0.3,
      },
    ],
  };
}

/**
 * Makes a file name from a team's full name, and the order of the steps matters. NFD splits an
 * accented letter into a plain letter and a mark, and the mark is dropped before the last step
 * could turn it into a hyphen: `ŠK Slovan Bratislava` gives `sk-slovan-bratislava`, not
 * `s-k-slovan-bratislava`. Lowercasing also has to come before that step, which would replace
 * capitals. Apostrophes and dots vanish without a hyphen, so `Gen.G` gives `geng` and `Anyone's
 * Legend` gives `anyones-legend`.
 */
const slug = (team) =>
  team
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/['.]/g, '')
    .replace(/[^a-z0-9]+/g, '-');

/**
 * The first row becomes `teams/nfl/san-francisco-49ers.png` with the name SF. The path holds the
 * group and the full name, so short names may repeat: CHI is both the Bears and the Bulls.
 * Renaming a team or its group therefore moves its file, and two teams of one group must not share
 * a slug, or the later one replaces the earlier in a table keyed by file. Rows are split at bare
 * line breaks, so the lists can have neither indentation nor blank lines.
 */
export const teams = Object.entries(TEAMS).flatMap(([group, rows]) =>
  rows.split('\n').map((row) => {
    // Fields go by position: full name, short name, main colour, second colour. None is trimmed,
    // and none may contain a `|`.
    const [team, name, color, alt] = row.split('|');
    return { file: `teams/${group}/${slug(team)}.png`, team, name, color, alt };
  }),
);
