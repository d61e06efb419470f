import { setTimeout as wait } from 'node:timers/promises';
import { PATIENCE_MS } from '../../../../tools/patience.mts';
import type { Host } from '../natives/host.ts';
import { frameOf } from './frameOf.ts';
import type { Screen, Shown } from './makeScreen.ts';

const LOOK_AGAIN_MS = 50;
const TOUCH_MS = 30;
/** Longer than any long press needs. */
const HOLD_MS = 700;

type Found = [Shown, Shown[]];
type Drag = (views: Map<number, Point>, start: Point, end: Point, restMs: number) => Promise<void>;
type Point = { x: number; y: number };

const isField = ({ kind }: Shown) => /TextInput/.test(kind);

const textOf = (shown: Shown): string =>
  shown.kind === 'RCTRawText' ? String(shown.props.text) : shown.children.map(textOf).join('');

/** Whether this is its text, what a screen reader says of it, or, where neither is sure, its test id. */
const isCalled = (shown: Shown, name: string | RegExp) =>
  [
    shown.props.testID,
    shown.props.nativeID,
    shown.props.accessibilityLabel,
    shown.kind === 'RCTText' && textOf(shown),
  ].some((known) => known && (typeof name === 'string' ? known === name : name.test(String(known))));

/** Whether a finger goes through to what lies behind. */
const isPassed = ([{ props }, ...around]: readonly [Shown, ...Shown[]]) =>
  [props, ...around.map((outer) => outer.props)].some(({ pointerEvents }) => pointerEvents === 'none') ||
  props.pointerEvents === 'box-none';

const canBePressed = ({ props }: Shown) => Boolean(props.onClick || props.focusable || props.accessible);

const isDisabled = ({ props }: Shown) =>
  Boolean((props.accessibilityState as { disabled?: boolean } | undefined)?.disabled);

/** What gets a press on something, if anything does: it, what it lies in, or what fills the place behind it. */
const pressedBy = (shown: Shown, around: readonly Shown[]): Shown | undefined => {
  const [outer, ...others] = around;
  if (!outer || !isPassed([shown, ...around])) return [shown, ...around].find(canBePressed);
  const before = outer.children.slice(
    0,
    outer.children.findIndex(({ tag }) => tag === shown.tag),
  );
  const behind = before.findLast((other) => canBePressed(other) && other.props.position === 'absolute');
  return behind ?? pressedBy(outer, others);
};

/** What somebody does with a phone, and sees on it. All of it waits for what it needs. */
export const makePerson = (host: Host, screen: Screen, dragFinger: Drag) => {
  const texts = () =>
    screen
      .look()
      .flatMap(([shown]) =>
        shown.kind === 'RCTText' ? textOf(shown) : isField(shown) ? String(shown.props.text ?? '') : [],
      )
      .filter((text) => text.trim() !== '');

  const until = async <Result>(find: () => Result | undefined | false, what: string): Promise<Result> => {
    for (const end = Date.now() + PATIENCE_MS; Date.now() < end; await wait(LOOK_AGAIN_MS)) {
      const found = find();
      if (found) return found;
    }
    throw new Error(`${what}. On the screen: ${texts().join(' | ')}`);
  };

  /** The view of this name that is furthest in front: it covers the others. */
  const lookFor = (name: string | RegExp, isWanted: (shown: Shown) => boolean = () => true) =>
    screen.look().findLast(([shown]) => isCalled(shown, name) && isWanted(shown));

  const find = (...wanted: Parameters<typeof lookFor>) =>
    until(() => lookFor(...wanted), `"${wanted[0]}" did not appear`);

  /** Waits for what gets a press on a view of this name, and takes it. */
  const findPressed = (name: string | RegExp) =>
    until(() => {
      const found = lookFor(name);
      const pressed = found && pressedBy(...found);
      return pressed && !isDisabled(pressed) && pressed;
    }, `"${name}" can't be pressed`);

  /** Returns whether the finger has hit it: a view that is drawn anew may vanish from under it. */
  const touch = async (target: Shown) => {
    const finger = () => ({
      identifier: 0,
      pageX: 10,
      pageY: 10,
      locationX: 1,
      locationY: 1,
      timestamp: performance.now(),
      target: target.tag,
      force: 1,
    });
    const down = finger();
    screen.tell(target, 'topTouchStart', { ...down, touches: [down], changedTouches: [down] });
    await wait(TOUCH_MS);
    if (!screen.look().some(([{ tag }]) => tag === target.tag)) return false;
    const up = finger();
    screen.tell(target, 'topTouchEnd', { ...up, touches: [], changedTouches: [up] });
    if (isField(target)) screen.enterField(target);
    return true;
  };

  const drag = ([shown, around]: Found, way: Point, restMs = 0) => {
    const { x, y, width, height } = frameOf(shown, around);
    const start = { x: x + width / 2, y: y + height / 2 };
    const corners = [shown, ...around].map(
      (view, index, all) => [view.tag, frameOf(view, all.slice(index + 1))] as const,
    );
    return dragFinger(new Map(corners), start, { x: start.x + way.x, y: start.y + way.y }, restMs);
  };

  let changes = 0;

  return {
    press: async (name: string | RegExp) => {
      while (!(await touch(await findPressed(name))));
    },
    type: async (name: string | RegExp, text: string) => {
      const [field] = await find(name, isField);
      screen.enterField(field);
      const entered = screen.typed(text, field);
      screen.tell(field, 'topChange', { text: entered, target: field.tag, eventCount: ++changes });
      await wait(LOOK_AGAIN_MS);
      screen.tell(field, 'topEndEditing', { text: entered, target: field.tag });
      screen.leaveField(field);
    },
    sees: async (text: string) => {
      await until(() => texts().some((shown) => shown.includes(text)), `"${text}" did not appear`);
    },
    /** Waits until something is gone. */
    leaves: async (name: string | RegExp) => {
      await until(() => !screen.look().some(([shown]) => isCalled(shown, name)), `"${name}" did not go`);
    },
    texts,
    /** Follows a link to a page. */
    open: (path: string) => host.emit('url', { url: `quorvelane:/${path}` }),
    /** Rests a finger on something. */
    hold: async (name: string | RegExp) => drag(await find(name), { x: 0, y: 0 }, HOLD_MS),
    /** Pulls something so many points. */
    pull: async (name: string | RegExp, way: Point) => drag(await find(name), way),
    answer: (answers: Partial<Host['answers']>) => void Object.assign(host.answers, answers),
  };
};

export type Person = ReturnType<typeof makePerson>;
