/*
 * Runs the real funding hook against a fake sign-in service, a fake browser and an app state that
 * the tests switch by hand. `checkOut` starts a purchase and lets sixteen seconds pass on fake
 * timers; the test then brings the app back through `mockApp.tell` and looks at whether a page
 * opened and how the purchase ended.
 */
import { act } from '@testing-library/react-native';
import { openBrowserAsync } from 'expo-web-browser';
import { answers, openKit } from './fakeSignInService';
import {
  CHECKOUT_NOT_OPENED,
  FUNDING_CANCELLED,
  type WalletFundingRequest,
} from './walletFundingKit';

/**
 * Jest lifts `jest.mock` above the imports, and lets its factories use outer variables whose names
 * begin with `mock`. `tell` holds the latest listener, so it reaches the wait that is going on
 * now.
 */
const mockApp = { active: true, tell: (_active: boolean) => {} };
jest.mock('./appState', () => ({
  isAppActive: () => mockApp.active,
  onAppActive(listener: (active: boolean) => void) {
    mockApp.tell = listener;
    return () => {};
  },
}));
// Android answers as soon as the page has come over the app.
jest.mock('expo-web-browser', () => ({
  openBrowserAsync: jest.fn(async () => {
    mockApp.active = false;
  }),
}));

const openPage = jest.mocked(openBrowserAsync);
const MOONPAY = 'moonpay_on_ramp/sign';

beforeEach(() => {
  jest.useFakeTimers();
  openPage.mockClear();
  mockApp.active = true;
  // Both answers carry the wallet's address into the page's URL, so a page for the wrong wallet
  // would show in the match.
  answers[MOONPAY] = ({ address, config }) => ({
    signedUrl: `https://moonpay.test/?to=${address}&amount=${config.quoteCurrencyAmount}`,
  });
  answers['coinbase_on_ramp/init'] = ({ addresses: [{ address }] }) => ({
    app_id: 'murn',
    session_token: address,
    partner_user_id: 'anna',
  });
});
afterEach(() => jest.useRealTimers());

/** Asks for a checkout, and gives it sixteen seconds. */
async function checkOut(request: WalletFundingRequest, isWanted = true) {
  const { funding } = (await openKit()).current;
  const ended = jest.fn();
  await act(async () => {
    funding.open(request, () => isWanted).then(() => ended('closed'), ended);
    // Sixteen seconds outlast both the 15 s limit for getting the page and the 1.5 s in which the
    // app may leave after it opens.
    await jest.advanceTimersByTimeAsync(16_000);
  });
  // The spy is called with 'closed' or with the error; no call means that the checkout is still
  // waiting.
  return ended;
}

test('a checkout opens its own page, for its own wallet, after one that was left early', async () => {
  await checkOut({ address: '0xa', amount: '500', provider: 'moonpay' }, false);
  expect(openPage).not.toHaveBeenCalled();
  for (const [provider, page] of [
    ['coinbase', /^https:\/\/pay\.coinbase\.com\/.*sessionToken=0xb&.*presetCryptoAmount=20&/],
    ['moonpay', /^https:\/\/moonpay\.test\/\?to=0xb&amount=20$/],
  ] as const) {
    // The opened page has put the app in the background, and without this the next checkout would
    // wait before opening its own.
    mockApp.active = true;
    const ended = await checkOut({ address: '0xb', amount: '20', provider });
    expect(openPage.mock.lastCall?.[0]).toMatch(page);
    expect(ended).not.toHaveBeenCalled();
    // Coming back to the front is what ends the checkout; the advance by 0 ms lets the pending
    // promises settle.
    mockApp.tell(true);
    await jest.advanceTimersByTimeAsync(0);
    expect(ended).toHaveBeenCalledWith('closed');
  }
});

// The sixteen seconds count too: 4 minutes make 256 s, within the 300 s for which a purchase stays
// wanted, and 60 minutes are far beyond it.
test.each([
  ['in time', 4, 1],
  ['an hour later', 60, 0],
])('whoever left the app meanwhile and is back %s', async (_, minutes, pages) => {
  mockApp.active = false;
  const ended = await checkOut({ address: '0xa', amount: '50', provider: 'moonpay' });
  await jest.advanceTimersByTimeAsync(minutes * 60_000);
  mockApp.active = true;
  mockApp.tell(true);
  await jest.advanceTimersByTimeAsync(0);
  expect(openPage).toHaveBeenCalledTimes(pages);
  // In time, the page has just opened and taken the app away again, so nothing has ended yet. Too
  // late, it has failed as cancelled without a page.
  expect(ended.mock.calls).toMatchObject(pages ? [] : [[{ code: FUNDING_CANCELLED }]]);
});

// The second answer never settles, so that checkout can end by the time limit alone.
test.each([
  ['refused', () => null],
  ['never answered', () => new Promise(() => {})],
])('a checkout that is %s fails soon', async (_, answer) => {
  answers[MOONPAY] = answer;
  const ended = await checkOut({ address: '0xa', amount: '50', provider: 'moonpay' });
  expect(ended).toHaveBeenCalledWith(new Error(CHECKOUT_NOT_OPENED));
});
