/*
 * Turns compact text tables of teams into the rows that lookups use, one list per family. Each
 * table is keyed by the team names under which the family's pictures are stored, and an entry
 * packs colours, aliases and league codes into three strings. When the module loads, rowsOf walks
 * the pictures of a family, finds the entry of the same key and unpacks it, with codesOf and
 * listed splitting the text. Separators are exact, so a missing space after a comma, colon or
 * semicolon joins two parts into one. The pictures themselves are not fetched at this point,
 * because each row reads its own through a getter.
 */
import type { TeamFamily } from './balloonLeagues';
import { teamPictures } from './pictures';

/**
 * One team of one family, unpacked from its picture and its entry. The names and codes serve as
 * lookup keys, while the other fields are what a lookup hands on as the team found.
 */
export type TeamRow = {
  /**
   * Number that the team's picture function returns. The matchup code also compares it to decide
   * whether two lookups found the same team, so two teams of one family must not share a number.
   */
  art: number;
  /**
   * Key shared by the picture and the entry. It is not searched as a name, so a title finds the
   * team by it just when the names list repeats it.
   */
  team: string;
  /**
   * First colour of the entry, set just when the entry gives two.
   */
  color?: string;
  /**
   * Second colour of the entry. It is present or absent together with the first, so a reader that
   * finds one can count on the other.
   */
  alt?: string;
  /** What a title may call the team. */
  names: string[];
  /** What game keys call it, by league. */
  codes: Record<string, string[]>;
};

/** Colours, then names, then codes as "leagues: codes", several of them parted by ";". */
type Entry = [colors: string, names: string, codes: string];
/**
 * Ties a table to the picture keys of its family. A picture without an entry, or an entry whose
 * key has no picture, fails type checking here. That matters because rowsOf takes plain string
 * records and would let either mismatch through without an error.
 */
type Entries<Family extends TeamFamily> = Record<keyof (typeof teamPictures)[Family], Entry>;

/**
 * A bare city or region is listed as an alias where one team of this table answers to it, as with
 * "Chicago" for the Bears. The two New York teams and the two Los Angeles teams go without one,
 * because an alias claimed by two teams finds neither. Several codes after one league are
 * alternatives: both "was" and "wsh" lead to the Commanders. Codes must be in lower case, since
 * game keys are lowered before the lookup.
 */
const nfl: Entries<'nfl'> = {
  'San Francisco 49ers': [
    '#AA0000 #B3995D',
    '49ers, San Francisco 49ers, San Francisco',
    'nfl: sf',
  ],
  'Chicago Bears': ['#0B162A #C83803', 'Bears, Chicago Bears, Chicago', 'nfl: chi'],
  'Cincinnati Bengals': ['#FB4F14 #000000', 'Bengals, Cincinnati Bengals, Cincinnati', 'nfl: cin'],
  'Buffalo Bills': ['#00338D #C60C30', 'Bills, Buffalo Bills, Buffalo', 'nfl: buf'],
  'Denver Broncos': ['#FB4F14 #002244', 'Broncos, Denver Broncos, Denver', 'nfl: den'],
  'Cleveland Browns': ['#311D00 #FF3C00', 'Browns, Cleveland Browns, Cleveland', 'nfl: cle'],
  'Tampa Bay Buccaneers': [
    '#D50A0A #34302B',
    'Buccaneers, Tampa Bay Buccaneers, Tampa Bay, Buccanneers',
    'nfl: tb',
  ],
  'Arizona Cardinals': ['#97233F #FFB612', 'Cardinals, Arizona Cardinals, Arizona', 'nfl: ari'],
  'Los Angeles Chargers': ['#0080C6 #FFC20E', 'Chargers, Los Angeles Chargers', 'nfl: lac'],
  'Kansas City Chiefs': ['#E31837 #FFB81C', 'Chiefs, Kansas City Chiefs, Kansas City', 'nfl: kc'],
  'Indianapolis Colts': ['#002C5F #A2AAAD', 'Colts, Indianapolis Colts, Indianapolis', 'nfl: ind'],
  'Washington Commanders': [
    '#5A1414 #FFB612',
    'Commanders, Washington Commanders, Washington',
    'nfl: was, wsh',
  ],
  'Dallas Cowboys': ['#003594 #869397', 'Cowboys, Dallas Cowboys, Dallas', 'nfl: dal'],
  'Miami Dolphins': ['#008E97 #FC4C02', 'Dolphins, Miami Dolphins, Miami', 'nfl: mia'],
  'Philadelphia Eagles': [
    '#004C54 #A5ACAF',
    'Eagles, Philadelphia Eagles, Philadelphia',
    'nfl: phi',
  ],
  'Atlanta Falcons': ['#A71930 #000000', 'Falcons, Atlanta Falcons, Atlanta', 'nfl: atl'],
  'New York Giants': ['#0B2265 #A71930', 'Giants, New York Giants', 'nfl: nyg'],
  'Jacksonville Jaguars': [
    '#006778 #D7A22A',
    'Jaguars, Jacksonville Jaguars, Jacksonville',
    'nfl: jax',
  ],
  'New York Jets': ['#125740 #FFFFFF', 'Jets, New York Jets', 'nfl: nyj'],
  'Detroit Lions': ['#0076B6 #B0B7BC', 'Lions, Detroit Lions, Detroit', 'nfl: det'],
  'Green Bay Packers': ['#203731 #FFB612', 'Packers, Green Bay Packers, Green Bay', 'nfl: gb'],
  'Carolina Panthers': ['#0085CA #101820', 'Panthers, Carolina Panthers, Carolina', 'nfl: car'],
  'New England Patriots': [
    '#002244 #C60C30',
    'Patriots, New England Patriots, New England',
    'nfl: ne',
  ],
  'Las Vegas Raiders': ['#22262B #A5ACAF', 'Raiders, Las Vegas Raiders, Las Vegas', 'nfl: las, lv'],
  'Los Angeles Rams': ['#003594 #FFA300', 'Rams, Los Angeles Rams, LAR, LA Rams', 'nfl: la, lar'],
  'Baltimore Ravens': ['#241773 #9E7C0C', 'Ravens, Baltimore Ravens, Baltimore', 'nfl: bal'],
  'New Orleans Saints': ['#A28D5B #101820', 'Saints, New Orleans Saints, New Orleans', 'nfl: no'],
  'Seattle Seahawks': ['#002244 #69BE28', 'Seahawks, Seattle Seahawks, Seattle', 'nfl: sea'],
  'Pittsburgh Steelers': [
    '#24282D #FFB612',
    'Steelers, Pittsburgh Steelers, Pittsburgh',
    'nfl: pit',
  ],
  'Houston Texans': ['#03202F #A71930', 'Texans, Houston Texans, Houston', 'nfl: hou'],
  'Tennessee Titans': ['#4B92DB #0C2340', 'Titans, Tennessee Titans, Tennessee', 'nfl: ten'],
  'Minnesota Vikings': ['#4F2683 #FFC62F', 'Vikings, Minnesota Vikings, Minnesota', 'nfl: min'],
};

/**
 * No bare city is an alias here, so a title such as "Boston vs. Denver" finds no team by name. The
 * codes in the game key don't fill that gap, because once a title names two sides the teams are
 * taken from the names.
 */
const nba: Entries<'nba'> = {
  'Philadelphia 76ers': ['#006BB6 #ED174C', '76ers, Philadelphia 76ers', 'nba: phi'],
  'Milwaukee Bucks': ['#00471B #EEE1C6', 'Bucks, Milwaukee Bucks', 'nba: mil'],
  'Chicago Bulls': ['#CE1141 #000000', 'Bulls, Chicago Bulls', 'nba: chi'],
  'Cleveland Cavaliers': ['#860038 #FDBB30', 'Cavaliers, Cleveland Cavaliers', 'nba: cle'],
  'Boston Celtics': ['#007A33 #BA9653', 'Celtics, Boston Celtics', 'nba: bos'],
  'LA Clippers': ['#C8102E #1D428A', 'Clippers, LA Clippers, Los Angeles Clippers', 'nba: lac'],
  'Memphis Grizzlies': ['#5D76A9 #12173F', 'Grizzlies, Memphis Grizzlies', 'nba: mem'],
  'Atlanta Hawks': ['#E03A3E #C1D32F', 'Hawks, Atlanta Hawks', 'nba: atl'],
  'Miami Heat': ['#98002E #F9A01B', 'Heat, Miami Heat', 'nba: mia'],
  'Charlotte Hornets': ['#1D1160 #00788C', 'Hornets, Charlotte Hornets', 'nba: cha'],
  'Utah Jazz': ['#002B5C #F9A01B', 'Jazz, Utah Jazz', 'nba: uta'],
  'Sacramento Kings': ['#5A2D81 #8A949B', 'Kings, Sacramento Kings', 'nba: sac'],
  'New York Knicks': ['#006BB6 #F58426', 'Knicks, New York Knicks', 'nba: nyk'],
  'Los Angeles Lakers': ['#552583 #FDB927', 'Lakers, Los Angeles Lakers', 'nba: lal'],
  'Orlando Magic': ['#0077C0 #C4CED4', 'Magic, Orlando Magic', 'nba: orl'],
  'Dallas Mavericks': ['#00538C #B8C4CA', 'Mavericks, Dallas Mavericks', 'nba: dal'],
  'Brooklyn Nets': ['#22262B #FFFFFF', 'Nets, Brooklyn Nets', 'nba: bkn'],
  'Denver Nuggets': ['#0E2240 #FEC524', 'Nuggets, Denver Nuggets', 'nba: den'],
  'Indiana Pacers': ['#002D62 #FDBB30', 'Pacers, Indiana Pacers', 'nba: ind'],
  'New Orleans Pelicans': ['#0C2340 #C8102E', 'Pelicans, New Orleans Pelicans', 'nba: nop'],
  'Detroit Pistons': ['#C8102E #1D42BA', 'Pistons, Detroit Pistons', 'nba: det'],
  'Toronto Raptors': ['#CE1141 #000000', 'Raptors, Toronto Raptors', 'nba: tor'],
  'Houston Rockets': ['#CE1141 #C4CED4', 'Rockets, Houston Rockets', 'nba: hou'],
  'San Antonio Spurs': ['#33393F #C4CED4', 'Spurs, San Antonio Spurs', 'nba: sas'],
  'Phoenix Suns': ['#1D1160 #E56020', 'Suns, Phoenix Suns', 'nba: phx'],
  'Oklahoma City Thunder': ['#007AC1 #EF3B24', 'Thunder, Oklahoma City Thunder', 'nba: okc'],
  'Minnesota Timberwolves': ['#0C2340 #78BE20', 'Timberwolves, Minnesota Timberwolves', 'nba: min'],
  'Portland Trail Blazers': [
    '#E03A3E #000000',
    'Trail Blazers, Portland Trail Blazers',
    'nba: por',
  ],
  'Golden State Warriors': ['#1D428A #FFC72C', 'Warriors, Golden State Warriors', 'nba: gsw'],
  'Washington Wizards': ['#002B5C #E31837', 'Wizards, Washington Wizards', 'nba: was'],
};

/**
 * Nicknames such as "Giants" and "Cardinals" also stand in the NFL table. They don't clash,
 * because each family is indexed on its own and the league in the game key picks the family first.
 * The order of the aliases within an entry has no effect on the lookup.
 */
const mlb: Entries<'mlb'> = {
  'Los Angeles Angels': ['#BA0021 #003263', 'Los Angeles Angels, Angels', 'mlb: laa'],
  'Houston Astros': ['#002D62 #EB6E1F', 'Houston Astros, Astros', 'mlb: hou'],
  Athletics: ['#003831 #EFB21E', 'Athletics, Oakland Athletics', 'mlb: oak'],
  'Toronto Blue Jays': ['#134A8E #E8291C', 'Toronto Blue Jays, Blue Jays', 'mlb: tor'],
  'Atlanta Braves': ['#CE1141 #13274F', 'Atlanta Braves, Braves', 'mlb: atl'],
  'Milwaukee Brewers': ['#12284B #FFC52F', 'Milwaukee Brewers, Brewers', 'mlb: mil'],
  'St. Louis Cardinals': ['#C41E3A #0C2340', 'St. Louis Cardinals, Cardinals', 'mlb: stl'],
  'Chicago Cubs': ['#0E3386 #CC3433', 'Chicago Cubs, Cubs', 'mlb: chc'],
  'Arizona Diamondbacks': ['#A71930 #E3D4AD', 'Arizona Diamondbacks, Diamondbacks', 'mlb: ari'],
  'Los Angeles Dodgers': ['#005A9C #EF3E42', 'Los Angeles Dodgers, Dodgers', 'mlb: lad'],
  'San Francisco Giants': ['#FD5A1E #27251F', 'San Francisco Giants, Giants', 'mlb: sf'],
  'Cleveland Guardians': ['#00385D #E50022', 'Cleveland Guardians, Guardians', 'mlb: cle'],
  'Seattle Mariners': ['#0C2C56 #005C5C', 'Seattle Mariners, Mariners', 'mlb: sea'],
  'Miami Marlins': ['#00A3E0 #EF3340', 'Miami Marlins, Marlins', 'mlb: mia'],
  'New York Mets': ['#002D72 #FF5910', 'New York Mets, Mets', 'mlb: nym'],
  'Washington Nationals': ['#AB0003 #14225A', 'Washington Nationals, Nationals', 'mlb: wsh'],
  'Baltimore Orioles': ['#DF4601 #27251F', 'Baltimore Orioles, Orioles', 'mlb: bal'],
  'San Diego Padres': ['#2F241D #FFC425', 'San Diego Padres, Padres', 'mlb: sd'],
  'Philadelphia Phillies': ['#E81828 #002D72', 'Philadelphia Phillies, Phillies', 'mlb: phi'],
  'Pittsburgh Pirates': ['#27251F #FDB827', 'Pittsburgh Pirates, Pirates', 'mlb: pit'],
  'Texas Rangers': ['#003278 #C0111F', 'Texas Rangers, Rangers', 'mlb: tex'],
  'Tampa Bay Rays': ['#092C5C #8FBCE6', 'Tampa Bay Rays, Rays', 'mlb: tb'],
  'Boston Red Sox': ['#BD3039 #0C2340', 'Boston Red Sox, Red Sox', 'mlb: bos'],
  'Cincinnati Reds': ['#C6011F #000000', 'Cincinnati Reds, Reds', 'mlb: cin'],
  'Colorado Rockies': ['#333366 #C4CED4', 'Colorado Rockies, Rockies', 'mlb: col'],
  'Kansas City Royals': ['#004687 #BD9B60', 'Kansas City Royals, Royals', 'mlb: kc'],
  'Detroit Tigers': ['#0C2340 #FA4616', 'Detroit Tigers, Tigers', 'mlb: det'],
  'Minnesota Twins': ['#002B5C #D31145', 'Minnesota Twins, Twins', 'mlb: min'],
  'Chicago White Sox': ['#27251F #C4CED4', 'Chicago White Sox, White Sox', 'mlb: cws'],
  'New York Yankees': ['#0C2340 #C4CED3', 'New York Yankees, Yankees', 'mlb: nyy'],
};

/**
 * Each team answers to its full name alone. "Doosan Bears vs. LG Twins" finds both teams, while
 * "Bears vs. Twins" under a KBO game key finds neither.
 */
const kbo: Entries<'kbo'> = {
  'Doosan Bears': ['#131230 #ED1C24', 'Doosan Bears', 'kbo: doo'],
  'Hanwha Eagles': ['#FC4E00 #07111F', 'Hanwha Eagles', 'kbo: han'],
  'Kia Tigers': ['#EA0029 #06141F', 'Kia Tigers', 'kbo: kia'],
  'Kiwoom Heroes': ['#570514 #B07F4A', 'Kiwoom Heroes', 'kbo: kiw'],
  'KT Wiz': ['#24262B #EB1C24', 'KT Wiz', 'kbo: kt'],
  'LG Twins': ['#C30452 #000000', 'LG Twins', 'kbo: lg'],
  'Lotte Giants': ['#041E42 #D00F31', 'Lotte Giants', 'kbo: lot'],
  'NC Dinos': ['#315288 #AF917B', 'NC Dinos', 'kbo: nc'],
  'Samsung Lions': ['#074CA1 #C0C0C0', 'Samsung Lions', 'kbo: sam'],
  'SSG Landers': ['#CE0E2D #FFB81C', 'SSG Landers', 'kbo: ssg'],
};

/**
 * A club plays in several leagues, and its code can change from one to the next, so a code has
 * meaning just together with its league. In "cwc" the code "fcb" is Bayern, while in "ucl" it is
 * Barcelona, and "mad" in "lal" is Atlético, not Real Madrid. Before adding a code, check that no
 * other club has it in the same league, because the later row would take it over. Accents need no
 * alias of their own, but a different spelling does: "München" is reduced to "munchen", which
 * doesn't match "Munich".
 */
const soccer: Entries<'soccer'> = {
  'AC Milan': ['#FB090B #000000', 'AC Milan, Milan', 'sea itc ucl uel clf: mil, acm'],
  'Arsenal FC': ['#EF0107 #063672', 'Arsenal FC, Arsenal', 'epl efa efl ecs ucl uel clf: ars'],
  'Aston Villa FC': [
    '#670E36 #95BFE5',
    'Aston Villa FC, Aston Villa',
    'epl efa efl ucl uel ucol col clf: avl, ast',
  ],
  'Atalanta BC': ['#1E71B8 #000000', 'Atalanta BC, Atalanta', 'sea itc ucl uel usc clf: ata'],
  'Club Atlético de Madrid': [
    '#CB3524 #262F61',
    'Club Atlético de Madrid, Atletico Madrid, Atlético de Madrid',
    'cdr clf cwc uel: atm; lal: mad; ssc: cad; ucl: atm, atm1, mad',
  ],
  'FC Barcelona': [
    '#A50044 #004D98',
    'FC Barcelona, Barcelona',
    'cdr ssc uel: fcb; clf lal: bar; ucl: bar, fcb, fcb1',
  ],
  'Bayer 04 Leverkusen': [
    '#E32221 #000000',
    'Bayer 04 Leverkusen, Bayer Leverkusen, Leverkusen',
    'bun dfb gsc ucl uel clf: lev, b04',
  ],
  'FC Bayern München': [
    '#DC052D #0066B2',
    'FC Bayern München, Bayern München, Bayern Munich, Bayern',
    'bun dfb: bay; clf gsc: bmu; cwc: fcb; ucl: bay, bay1',
  ],
  'Sport Lisboa e Benfica': [
    '#E83030 #FFFFFF',
    'Sport Lisboa e Benfica, SL Benfica, Benfica',
    'por ptc ucl uel cwc clf: ben, slb',
  ],
  'Bologna FC 1909': [
    '#1A2F48 #A21C26',
    'Bologna FC 1909, Bologna FC, Bologna',
    'sea itc ucl uel clf: bol',
  ],
  'Stade Brestois 29': [
    '#ED1C24 #FFFFFF',
    'Stade Brestois 29, Stade Brestois, Brest',
    'fl1 cde ucl clf: bre',
  ],
  'Celtic FC': ['#018749 #FFFFFF', 'Celtic FC, Celtic', 'scop scoc sclc ucl uel clf: cel'],
  'Club Brugge KV': [
    '#0078BF #000000',
    'Club Brugge KV, Club Brugge, Brugge',
    'bel1 ucl uel ucol col clf: bru, clu',
  ],
  'FK Crvena zvezda': [
    '#E31B23 #FFFFFF',
    'FK Crvena zvezda, Crvena zvezda, Red Star Belgrade',
    'srb ucl uel clf: crv, czv',
  ],
  'GNK Dinamo Zagreb': [
    '#0F4DA2 #FFFFFF',
    'GNK Dinamo Zagreb, Dinamo Zagreb',
    'hr1 ucl uel clf: din, dzg',
  ],
  'BV Borussia 09 Dortmund': [
    '#FDE100 #000000',
    'BV Borussia 09 Dortmund, Borussia Dortmund, Dortmund, BVB',
    'bun dfb gsc ucl cwc clf: dor, bvb',
  ],
  'Feyenoord Rotterdam': [
    '#E2001A #000000',
    'Feyenoord Rotterdam, Feyenoord',
    'ere nlc ucl uel clf: fey',
  ],
  'Girona FC': ['#CD2534 #FFFFFF', 'Girona FC, Girona', 'lal es2 cdr ucl clf: gir'],
  'FC Internazionale Milano': [
    '#010E80 #000000',
    'FC Internazionale Milano, Inter Milan, Internazionale, Inter',
    'sea itc ucl cwc clf: int',
  ],
  'Juventus FC': ['#24262B #FFFFFF', 'Juventus FC, Juventus', 'sea itc ucl uel cwc clf: juv'],
  'Lille OSC': ['#E01E13 #20325F', 'Lille OSC, Lille', 'fl1 cde ucl uel ucol col clf: lil'],
  'Liverpool FC': [
    '#C8102E #00B2A9',
    'Liverpool FC, Liverpool',
    'epl efa efl ecs ucl uel clf: liv',
  ],
  'Manchester City FC': [
    '#6CABDD #1C2C5B',
    'Manchester City FC, Manchester City, Man City',
    'epl efa efl ecs ucl usc cwc clf: mci, mac',
  ],
  'AS Monaco FC': [
    '#E63031 #FFFFFF',
    'AS Monaco FC, AS Monaco, Monaco',
    'fl1 cde ucl uel clf: mon, asm',
  ],
  'Paris Saint-Germain FC': [
    '#004170 #DA291C',
    'Paris Saint-Germain FC, Paris Saint-Germain, Paris SG, PSG',
    'fl1 cde frtc ucl usc cwc clf: psg',
  ],
  'PSV Eindhoven': ['#ED1C24 #FFFFFF', 'PSV Eindhoven, PSV', 'ere nlc ucl uel clf: psv'],
  'RB Leipzig': ['#DD0741 #001F47', 'RB Leipzig, Leipzig', 'bun dfb gsc ucl uel clf: rbl, lei'],
  'FC Red Bull Salzburg': [
    '#D50A38 #FFCC00',
    'FC Red Bull Salzburg, Red Bull Salzburg, RB Salzburg, Salzburg',
    'aut atc ucl uel cwc clf: sal, rbs',
  ],
  'Real Madrid CF': [
    '#F3F3F6 #FEBE10',
    'Real Madrid CF, Real Madrid',
    'lal cdr ssc ucl usc cwc clf: rma, rea',
  ],
  'FK Shakhtar Donetsk': [
    '#F58220 #000000',
    'FK Shakhtar Donetsk, Shakhtar Donetsk, Shakhtar',
    'ukr1 ucl uel ucol col clf: sha, shk',
  ],
  'ŠK Slovan Bratislava': [
    '#0098DB #FFFFFF',
    'ŠK Slovan Bratislava, Slovan Bratislava',
    'svk1 ucl ucol col clf: slo, svb',
  ],
  'AC Sparta Praha': [
    '#A12B2F #FFD400',
    'AC Sparta Praha, Sparta Praha, Sparta Prague',
    'cze1 ucl uel ucol col clf: spa, spp',
  ],
  'Sporting CP': [
    '#008057 #FFFFFF',
    'Sporting CP, Sporting, Sporting Lisbon',
    'por ptc ucl uel clf: spo, scp',
  ],
  'SK Sturm Graz': [
    '#24262B #FFFFFF',
    'SK Sturm Graz, Sturm Graz',
    'aut atc: stu, gra; ucl uel clf: gra',
  ],
  'BSC Young Boys': ['#FFD800 #000000', 'BSC Young Boys, Young Boys', 'sui ucl uel clf: you, yb'],
};

/**
 * Games share this one family, so the league part keeps equal codes apart: "ts" is Team Spirit in
 * "cs2" and "dota2" but Team Secret in "val" and "lol". Punctuation becomes a space when names are
 * compared, which is why some names appear both with and without it. "Gen.G" turns into "gen g"
 * and "GenG" into "geng", and a title may use either. A key can hold a remark, as the one for FaZe
 * Vegas does, because titles are matched against the aliases.
 */
const esports: Entries<'esports'> = {
  'FaZe Vegas (formerly Atlanta FaZe)': ['', 'FaZe Vegas, Atlanta FaZe', 'codmw: atlfaz, faz'],
  'Boston Breach': ['', 'Boston Breach', 'codmw: bos'],
  'Carolina Royal Ravens': ['', 'Carolina Royal Ravens, Royal Ravens', 'codmw: car, crr'],
  'Los Angeles Thieves': ['', 'Los Angeles Thieves, LA Thieves', 'codmw: lat'],
  'Miami Heretics': ['', 'Miami Heretics', 'codmw: mia'],
  'OpTic Texas': ['', 'OpTic Texas, OpTic', 'codmw: tex, opt'],
  '3DMAX': ['', '3DMAX', 'cs2: 3dm, 3dmax'],
  '9z': ['', '9z, 9z Team', 'cs2: 9z'],
  Astralis: ['', 'Astralis', 'cs2: ast, astr, astralis'],
  'BetBoom Team': ['', 'BetBoom Team, BetBoom', 'cs2 dota2: bb, betboom'],
  BIG: ['', 'BIG', 'cs2: big'],
  Complexity: ['', 'Complexity, Complexity Gaming', 'cs2: col, complexity'],
  ENCE: ['', 'ENCE', 'cs2: ence'],
  'Eternal Fire': ['', 'Eternal Fire', 'cs2: ef, eternalfire'],
  'Team Falcons': ['', 'Team Falcons, Falcons', 'cs2 dota2: flc, falc, falcons'],
  'FaZe Clan': ['', 'FaZe Clan, FaZe', 'cs2: faze'],
  HEROIC: ['', 'HEROIC', 'cs2: heroic, her'],
  'The MongolZ': ['', 'The MongolZ, MongolZ', 'cs2: mglz, mongolz'],
  MOUZ: ['', 'MOUZ, mousesports', 'cs2: mouz'],
  'paiN Gaming': ['', 'paiN Gaming, paiN', 'cs2: pain; lol: png'],
  'Team Spirit': ['', 'Team Spirit, Spirit', 'cs2 dota2: ts, spirit'],
  'Virtus.pro': ['', 'Virtus.pro, VirtusPro, Virtus pro', 'cs2 dota2: vp'],
  '2GAME Esports': ['', '2GAME Esports, 2GAME', 'val: 2g, 2game'],
  'Akave Esports': ['', 'Akave Esports, Akave', 'val: akv, akave'],
  "Anyone's Legend": ['', "Anyone's Legend, Anyones Legend", 'lol: al'],
  'Crazy Raccoon': ['', 'Crazy Raccoon', 'val: cr'],
  'Gentle Mates': ['', 'Gentle Mates', 'val: m8; cs2: m8'],
  Joblife: ['', 'Joblife', 'val: jl, job'],
  M80: ['', 'M80', 'val cs2: m80'],
  'Nongshim RedForce': ['', 'Nongshim RedForce, Nongshim', 'val lol: ns'],
  'SuperMassive Blaze': ['', 'SuperMassive Blaze, SuperMassive', 'val: smb'],
  'The Guard': ['', 'The Guard', 'val: tgrd, guard'],
  '100 Thieves': ['', '100 Thieves, 100T', 'val lol: 100, 100t'],
  'All Gamers': ['', 'All Gamers', 'val: ag'],
  Apeks: ['', 'Apeks', 'val: apk; cs2: apeks'],
  'BBL Esports': ['', 'BBL Esports, BBL', 'val: bbl'],
  'Bleed Esports': ['', 'Bleed Esports, Bleed', 'val: bld'],
  'Bilibili Gaming': ['', 'Bilibili Gaming', 'val lol: blg'],
  Cloud9: ['', 'Cloud9', 'val lol: c9; cs2: c9, cloud9'],
  'DetonatioN FocusMe': ['', 'DetonatioN FocusMe, DetonatioN', 'val lol: dfm'],
  'Dragon Ranger Gaming': ['', 'Dragon Ranger Gaming', 'val: drg'],
  DRX: ['', 'DRX', 'val lol: drx'],
  'EDward Gaming': ['', 'EDward Gaming', 'val lol: edg'],
  'Evil Geniuses': ['', 'Evil Geniuses', 'val: eg'],
  Fnatic: ['', 'Fnatic', 'val lol: fnc; cs2: fnc, fnatic'],
  'FunPlus Phoenix': ['', 'FunPlus Phoenix', 'val lol: fpx'],
  FURIA: ['', 'FURIA, FURIA Esports', 'cs2: furia; val lol: fur'],
  'FUT Esports': ['', 'FUT Esports, FUT', 'val cs2: fut'],
  'G2 Esports': ['', 'G2 Esports, G2', 'val cs2 lol: g2'],
  'Gen.G': ['', 'Gen.G, Gen.G Esports, GenG', 'val lol: gen, geng'],
  GIANTX: ['', 'GIANTX', 'val lol: gx'],
  'Global Esports': ['', 'Global Esports', 'val: ge'],
  'Team Heretics': ['', 'Team Heretics, Heretics', 'val lol: th; cs2: heretics'],
  'JD Gaming': ['', 'JD Gaming, JDG Esports', 'val lol: jdg'],
  'Karmine Corp': ['', 'Karmine Corp', 'val lol: kc'],
  'Movistar KOI': ['', 'Movistar KOI, KOI', 'val: koi; lol: mkoi, koi'],
  'KRÜ Esports': ['', 'KRÜ Esports, KRÜ', 'val: kru'],
  'Leviatán Esports': ['', 'Leviatán Esports, Leviatán', 'val: lev; lol: lev'],
  LOUD: ['', 'LOUD', 'val lol: loud, lll'],
  MIBR: ['', 'MIBR', 'val cs2: mibr'],
  'Natus Vincere': ['', "Natus Vincere, Na'Vi, NAVI", 'val cs2 dota2: navi'],
  'Nova Esports': ['', 'Nova Esports', 'val: nova'],
  NRG: ['', 'NRG, NRG Esports', 'val cs2: nrg'],
  'Paper Rex': ['', 'Paper Rex', 'val: prx'],
  Sentinels: ['', 'Sentinels', 'val lol: sen'],
  'Talon Esports': ['', 'Talon Esports, Talon', 'val lol: tln'],
  'Team Liquid': ['', 'Team Liquid, Liquid', 'val lol: tl; cs2 dota2: tl, liquid'],
  'Team Secret': ['', 'Team Secret, Secret', 'val: ts; lol: ts'],
  'TEC Esports': ['', 'TEC Esports', 'val: tec'],
  'Trace Esports': ['', 'Trace Esports', 'val: te'],
  TYLOO: ['', 'TYLOO', 'val: tyl; cs2: tyl, tyloo'],
  'Team Vitality': ['', 'Team Vitality, Vitality', 'cs2: vit, vitality; lol val: vit'],
  'Wolves Esports': ['', '', 'val: wol'],
  'ZETA DIVISION': ['', 'ZETA DIVISION', 'val: zeta, zet'],
};

/**
 * Splitting an empty text would give a list with one empty string, and that would then count as an
 * alias or a code. The check returns an empty list instead.
 */
const listed = (text: string) => (text === '' ? [] : text.split(', '));

/**
 * Unpacks codes into lists by league, giving each league of a group the codes of that group. For
 * example, "cdr ssc uel: fcb; clf lal: bar" becomes "fcb" under cdr, ssc and uel, and "bar" under
 * clf and lal. An empty text gives one entry with an empty league and no codes, which adds nothing
 * to an index.
 */
function codesOf(text: string): TeamRow['codes'] {
  // Groups are parted first and leagues from codes second, so each group becomes a pair such as
  // "nfl" and "was, wsh".
  const groups = text.split('; ').map((group) => group.split(': '));
  // A league named in two groups keeps the codes of the last one, as the groups are not merged.
  // Put all the codes of a league into a single group. A group without a colon yields its leagues
  // with empty lists.
  return Object.fromEntries(
    groups.flatMap(([leagues = '', codes = '']) =>
      leagues.split(' ').map((league) => [league, listed(codes)]),
    ),
  );
}

/**
 * Joins pictures and entries by team key. The pictures lead: rows come in their order, and an
 * entry without a picture makes no row.
 */
const rowsOf = (
  pictures: Record<string, () => number>,
  entries: Record<string, Entry>,
): TeamRow[] =>
  Object.entries(pictures).flatMap(([team, picture]) => {
    // A team without an entry still gets a row with its picture, but with no colours, names or
    // codes, so neither a title nor a game key can find it.
    const [colors, names, codes] = entries[team] ?? ['', '', ''];
    // "#AA0000 #B3995D" gives "#AA0000" as the main colour and "#B3995D" as the other. An empty
    // text gives an empty first part and no second.
    const [color, alt] = colors.split(' ');
    // The colours are spread in when both exist, so otherwise the row lacks these properties
    // altogether instead of holding empty ones.
    return {
      // As a getter, this puts off the call to the picture function until someone reads the field.
      // Copying a row by spread or rest counts as a read and leaves a plain number in the copy.
      get art() {
        return picture();
      },
      team,
      ...(color && alt && { color, alt }),
      names: listed(names),
      codes: codesOf(codes),
    };
  });

/**
 * Built once, at load. The record type demands a list for each family, so a new family won't
 * compile until it has pictures and a table here.
 */
export const TEAM_BALLOONS: Readonly<Record<TeamFamily, readonly TeamRow[]>> = {
  nfl: rowsOf(teamPictures.nfl, nfl),
  nba: rowsOf(teamPictures.nba, nba),
  mlb: rowsOf(teamPictures.mlb, mlb),
  kbo: rowsOf(teamPictures.kbo, kbo),
  soccer: rowsOf(teamPictures.soccer, soccer),
  esports: rowsOf(teamPictures.esports, esports),
};
