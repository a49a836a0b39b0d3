/*
 * Wraps the real formatter to play a phone that changes zone: 15:05 UTC reads 10:05 in New York
 * and, once the kept formatters are forgotten, 16:05 in Paris.
 */
import { dateText, forgetFormats } from './dateText';

test('a phone that has been carried to another zone tells the time there', () => {
  const { DateTimeFormat } = Intl;
  let timeZone = 'America/New_York';
  jest
    .spyOn(Intl, 'DateTimeFormat')
    .mockImplementation((locale, options) => new DateTimeFormat(locale, { ...options, timeZone }));
  // Some engines put a narrow no-break space before AM or PM, which \s matches too.
  const shown = () => dateText('2026-03-04T15:05:00Z', '3:05 PM', 'en-US').replace(/\s/, ' ');
  expect(shown()).toBe('10:05 AM');
  timeZone = 'Europe/Paris';
  forgetFormats();
  expect(shown()).toBe('4:05 PM');
});
