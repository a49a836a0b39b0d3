/*
 * Checks when a changed like rolls its old count out and when the new count simply takes its
 * place. Each test renders one state and then another, and reads the outgoing count, which is
 * there only during a roll.
 */
import { act, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import type { LikeFeedbackEvent } from '../ui/useLikeFeedback';
import { LikeFeedback } from './LikeFeedback';

jest.useFakeTimers();

/**
 * The mock prefix is what lets the hoisted jest.mock factory use this variable. It is read at each
 * render, so a test sets it first.
 */
let mockReduceMotion: boolean | null = false;
jest.mock('../ui/useReduceMotion', () => ({ useReduceMotion: () => mockReduceMotion }));

type State = { liked: boolean; count: number; feedback?: LikeFeedbackEvent };
const ui = (state: State) => (
  <LikeFeedback {...state}>
    <Text>heart</Text>
  </LikeFeedback>
);
/**
 * The outgoing text is marked unspoken, so hidden elements are searched too; undefined means that
 * nothing rolls.
 */
const outgoing = () =>
  screen.queryByTestId('like-feedback-outgoing', { includeHiddenElements: true })?.props.children;

const before: State = { liked: false, count: 5 };
const liked: State = { liked: true, count: 6, feedback: { id: 1, kind: 'like' } };
const undone: State = { liked: false, count: 5, feedback: { id: 2, kind: 'rollback' } };

test.each<[string, State, boolean | null, number | undefined]>([
  ['a like with its cue', liked, false, 5],
  ['a change without a cue', { liked: true, count: 6 }, false, undefined],
  ['a cue that disagrees', { ...liked, feedback: { id: 1, kind: 'unlike' } }, false, undefined],
  ['reduced motion', liked, true, undefined],
  ['motion not known yet', liked, null, undefined],
])('%s rolls from %s', (_, next, motion, rolled) => {
  mockReduceMotion = motion;
  render(ui(before)).rerender(ui(next));
  expect(outgoing()).toBe(rolled);
});

test('a rollback rolls back after the like has ended, and shows at once while it runs', () => {
  mockReduceMotion = false;
  const { rerender } = render(ui(before));
  rerender(ui(liked));
  rerender(ui(undone));
  expect(outgoing()).toBeUndefined();

  rerender(ui({ ...liked, feedback: { id: 3, kind: 'like' } }));
  // Outlasts the 240 ms of a like, so the rollback that follows interrupts nothing and rolls the 6
  // out.
  act(() => jest.advanceTimersByTime(400));
  expect(outgoing()).toBeUndefined();
  rerender(ui({ ...undone, feedback: { id: 4, kind: 'rollback' } }));
  expect(outgoing()).toBe(6);
});
