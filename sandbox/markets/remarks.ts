/** What traders write beside their trades; {side} is what they bought. */
export const REMARKS: string[] = [
  'Been watching this for weeks. {side} still looks cheap to me.',
  'Everybody is anchored to last year. The base rate says {side}.',
  'Small position on {side}. Happy to add if it dips.',
  'The rules matter more than the headline here. Read them twice, then bought {side}.',
  'Took {side} at a better price than I expected, thank you whoever sold.',
  'I was on the other side until this morning. New information, new opinion.',
  'The crowd moves too fast on news and too slowly on the calendar. {side} it is.',
  'Not a huge edge, but it is an edge.',
  'If this goes against me I will post the screenshot myself.',
  'Three reasons for {side}: timing, incentives, and nobody wants to be first to say so.',
  'Liquidity is better than it looks, scale in slowly.',
  'My model says five points higher. My gut says ten. Split the difference.',
  'Holding {side} to the end. No, you can’t talk me out of it.',
  'The last three times this came up it went the same way.',
  'Fun one. Half a coffee on {side}.',
  'Sold half on the spike and let the rest ride.',
];

/**
 * More lines for some categories, keyed by the exact text of a market's category, capital letter
 * included. Categories such as Economy and Technology have no entry here, so a lookup for them
 * gives undefined and the reader needs a fallback. {side} is optional in a line, so filling it in
 * must cope with lines that lack it. Where a line is chosen with pick, the length of the list
 * matters as well as its order: a share of 0.5 gives index 1 of three lines but index 2 of four,
 * so adding a line can change earlier choices.
 */
export const REMARKS_ON: Record<string, string[]> = {
  Sports: [
    'Rest days decide this one. {side}.',
    'Injury report is better than people think.',
    'Home crowd is worth two points at most, the price says five.',
    'Form over names. {side} has been the better side for a month.',
  ],
  Politics: [
    'Polls are noise this far out, turnout isn’t. {side}.',
    'Watch what committees do, not what people say on TV.',
    'Procedure alone takes longer than the market thinks.',
  ],
  Crypto: [
    'Funding is flat and everyone is bored. That is when it moves. {side}.',
    'Weekend books are thin, careful with size.',
    'Volatility is priced like nothing ever happens.',
  ],
  Culture: [
    'The industry votes for its friends. {side}.',
    'My whole feed is about this, which is probably a reason to fade it.',
    'Critics loved it, audiences loved it more.',
  ],
};
