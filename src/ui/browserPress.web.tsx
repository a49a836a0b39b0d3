import { type PressableProps, View } from 'react-native';
import type { Press } from './browserPress';

type KeyEvent = { key: string; target: unknown; currentTarget: unknown; preventDefault(): void };

/** The browser build reads no `accessibilityState`, and lets the space bar press buttons only. */
export function browserProps({ role, inert, state }: Press) {
  return {
    accessibilityDisabled: state.disabled || undefined,
    'aria-busy': state.busy,
    'aria-checked': state.checked,
    'aria-expanded': state.expanded,
    'aria-selected': state.selected,
    ...(inert ? { tabIndex: -1 } : null),
    onKeyDown: inert || role === 'button' || role === 'link' ? undefined : pressOnSpace,
  };
}

function pressOnSpace(event: KeyEvent) {
  const { key, target, currentTarget } = event;
  if (key !== ' ' || target !== currentTarget || !(target instanceof HTMLElement)) return;
  event.preventDefault();
  target.click();
}

/** A mouse click focuses too, but only keyboard users look for the ring. */
export function isKeyboardFocus({ target }: { target: unknown }) {
  return target instanceof HTMLElement && target.matches(':focus-visible');
}

/** By hand: the browser build makes a real `disabled` of it, which stops keys and readers too. */
export function holdScripts(id: string, ms: number) {
  const button = document.getElementById(id);
  button?.setAttribute('aria-disabled', 'true');
  const release = () => {
    clearTimeout(timer);
    if (!button?.hasAttribute('disabled')) button?.removeAttribute('aria-disabled');
  };
  const timer = setTimeout(release, ms);
  return release;
}

/** Stands in for `hitSlop`, which the browser build ignores. */
export function TouchMargin({ hitSlop }: { hitSlop: PressableProps['hitSlop'] }) {
  if (!hitSlop) return null;
  const all = typeof hitSlop === 'number' ? hitSlop : 0;
  const sides = typeof hitSlop === 'number' ? {} : hitSlop;
  return (
    <View
      style={{
        position: 'absolute',
        top: -(sides.top ?? all),
        right: -(sides.right ?? all),
        bottom: -(sides.bottom ?? all),
        left: -(sides.left ?? all),
      }}
    />
  );
}

/** The browser build takes every scroll for a drag, and would take the focus from a field in use. */
export const dismissOnDrag = 'none';

export const clearOfFooter = (height: number) => ({ scrollPaddingBottom: height });

/** A drag that ends on the control it began on is a click to the browser: called as the drag ends. */
export function ignoreClick() {
  const stop = (event: Event) => event.stopPropagation();
  document.addEventListener('click', stop, { capture: true });
  setTimeout(() => document.removeEventListener('click', stop, { capture: true }));
}

export const tabStop = (isStop: boolean) => ({ tabIndex: isStop ? 0 : -1 });

export const steppedByKey = (step: (by: 1 | -1) => void) => ({
  onKeyDown(event: KeyEvent) {
    const by = event.key === 'ArrowLeft' ? -1 : event.key === 'ArrowRight' ? 1 : null;
    const row = event.currentTarget;
    if (by === null || !(row instanceof HTMLElement)) return;
    event.preventDefault();
    step(by);
    // The focus goes along, once the next one is the stop. The row scrolls by itself.
    setTimeout(() =>
      row.querySelector<HTMLElement>('[tabindex="0"]')?.focus({ preventScroll: true }),
    );
  },
});

export const pressedByKey = (press: () => void) => ({
  tabIndex: 0,
  onKeyDown(event: KeyEvent) {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    press();
  },
});
