import { setTimeout as wait } from 'node:timers/promises';
import { type Host, type Members, silent } from './host.ts';

/*
 * The native side of react-native-gesture-handler, as far as one finger pulls something: its recognisers watch the
 * finger, the first that is sure wins, and the others are told that they lost. PanGestureHandler.kt and
 * GestureHandler.kt there say when one is sure.
 */

const STATE = { undetermined: 0, failed: 1, began: 2, cancelled: 3, active: 4, ended: 5 } as const;
type State = (typeof STATE)[keyof typeof STATE];
const TOUCH = { down: 1, move: 2, up: 3, cancelled: 4 };
/** The functions of such a gesture are worklets: they run on the UI thread. */
const ON_DRAWING_THREAD = 1;

/** A finger may tremble by so many points before it counts as moving. */
const TREMBLE = 8;
const STEP_MS = 16;

type Point = { x: number; y: number };
type Config = {
  enabled?: boolean;
  manualActivation?: boolean;
  needsPointerData?: boolean;
  simultaneousHandlers?: number[];
  activateAfterLongPress?: number;
  minDist?: number;
} & Partial<Record<`${'activeOffset' | 'failOffset'}${'X' | 'Y'}${'Start' | 'End'}`, number>>;
type Recogniser = { tag: number; kind: string; config: Config; view: number; action: number; state: State };

/** Whether something was pulled past one of its limits. */
const isBeyond = ({ x, y }: Point, config: Config, limit: 'activeOffset' | 'failOffset') =>
  x < (config[`${limit}XStart`] ?? Number.NEGATIVE_INFINITY) ||
  x > (config[`${limit}XEnd`] ?? Number.POSITIVE_INFINITY) ||
  y < (config[`${limit}YStart`] ?? Number.NEGATIVE_INFINITY) ||
  y > (config[`${limit}YEnd`] ?? Number.POSITIVE_INFINITY);

const hasOwnLimits = (config: Config) => Object.keys(config).some((name) => /^(active|fail)Offset/.test(name));

export const makeGestures = (host: Host, tellDrawing: (view: number, event: string, payload: object) => void) => {
  const recognisers = new Map<number, Recogniser>();
  let from: Point = { x: 0, y: 0 };
  let at: Point = from;
  /** The corners of the views under the finger, by their tags. */
  let corners = new Map<number, Point>();

  const tell = ({ tag, view, action, state }: Recogniser, event: string, payload: object) => {
    const told = { handlerTag: tag, state, pointerType: 0, ...payload };
    if (action === ON_DRAWING_THREAD) tellDrawing(view, event, told);
    else host.emit(event, told);
  };
  const place = ({ view }: Recogniser) => {
    const corner = corners.get(view) ?? from;
    return { x: at.x - corner.x, y: at.y - corner.y, absoluteX: at.x, absoluteY: at.y };
  };
  const progress = (recogniser: Recogniser) => ({
    numberOfPointers: 1,
    ...place(recogniser),
    translationX: at.x - from.x,
    translationY: at.y - from.y,
    velocityX: 0,
    velocityY: 0,
  });

  const tellTouch = (recogniser: Recogniser, eventType: number) => {
    if (!recogniser.config.needsPointerData) return;
    const touches = [{ id: 0, ...place(recogniser) }];
    tell(recogniser, 'onGestureHandlerEvent', {
      eventType,
      numberOfTouches: eventType === TOUCH.up ? 0 : 1,
      allTouches: touches,
      changedTouches: touches,
    });
  };

  const isOver = ({ state }: Recogniser) =>
    state !== STATE.undetermined && state !== STATE.began && state !== STATE.active;
  const move = (recogniser: Recogniser, state: State) => {
    const oldState = recogniser.state;
    if (oldState === state || isOver(recogniser)) return;
    recogniser.state = state;
    if (isOver(recogniser)) tellTouch(recogniser, TOUCH.cancelled);
    tell(recogniser, 'onGestureHandlerStateChange', { ...progress(recogniser), oldState });
    if (state !== STATE.active) return;
    const mayStay = ({ tag, config }: Recogniser) =>
      tag === recogniser.tag ||
      config.simultaneousHandlers?.includes(recogniser.tag) ||
      recogniser.config.simultaneousHandlers?.includes(tag);
    for (const other of recognisers.values())
      if (other.state === STATE.began && !mayStay(other)) move(other, STATE.cancelled);
  };

  /** Lets a recogniser decide by how far the finger has come, and for how long it is down. */
  const judge = (recogniser: Recogniser, heldMs: number) => {
    const { config, state } = recogniser;
    if (state !== STATE.began) return;
    const pulled = { x: at.x - from.x, y: at.y - from.y };
    const distance = Math.hypot(pulled.x, pulled.y);
    const hold = config.activateAfterLongPress ?? 0;
    if ((hold > 0 && distance > TREMBLE) || isBeyond(pulled, config, 'failOffset'))
      return move(recogniser, STATE.failed);
    const minDistance = config.minDist ?? (hasOwnLimits(config) ? Number.POSITIVE_INFINITY : TREMBLE);
    const isSure = hold > 0 ? heldMs >= hold : distance >= minDistance || isBeyond(pulled, config, 'activeOffset');
    // A manual gesture waits until its worklet activates it, on the UI thread.
    if (isSure && !config.manualActivation) move(recogniser, STATE.active);
  };

  const modules: Record<string, Members> = {
    RNGestureHandlerModule: {
      install: () => true,
      createGestureHandler: (kind: string, tag: number, config: Config) =>
        void recognisers.set(tag, { tag, kind, config: { ...config }, view: 0, action: 0, state: STATE.undetermined }),
      updateGestureHandler: (tag: number, config: Config) => {
        const recogniser = recognisers.get(tag);
        if (recogniser) recogniser.config = { ...config };
      },
      attachGestureHandler: (tag: number, view: number, action: number) => {
        const recogniser = recognisers.get(tag);
        if (recogniser) Object.assign(recogniser, { view, action });
      },
      dropGestureHandler: (tag: number) => void recognisers.delete(tag),
      ...silent('flushOperations', 'handleSetJSResponder', 'handleClearJSResponder'),
    },
  };

  return {
    modules,
    /** Called by worklets, which so activate manual gestures or let them fail. */
    setState: (tag: number, state: number) => {
      const recogniser = recognisers.get(tag);
      if (recogniser) move(recogniser, state as State);
    },
    /** Moves a finger over these views, which lie in each other. */
    drag: async (views: Map<number, Point>, start: Point, end: Point, restMs: number) => {
      corners = views;
      const watching = [...recognisers.values()].filter(
        ({ kind, view, config }) => kind === 'PanGestureHandler' && views.has(view) && config.enabled !== false,
      );
      if (watching.length === 0) throw new Error('Nothing there can be pulled');
      [from, at] = [start, start];
      const begun = Date.now();
      for (const recogniser of watching) {
        recogniser.state = STATE.undetermined;
        move(recogniser, STATE.began);
        tellTouch(recogniser, TOUCH.down);
      }
      await wait(restMs);
      const steps = 10;
      for (let step = 0; step <= steps; step++) {
        at = { x: start.x + ((end.x - start.x) * step) / steps, y: start.y + ((end.y - start.y) * step) / steps };
        for (const recogniser of watching) {
          if (isOver(recogniser)) continue;
          tellTouch(recogniser, TOUCH.move);
          judge(recogniser, Date.now() - begun);
          if (recogniser.state === STATE.active) tell(recogniser, 'onGestureHandlerEvent', progress(recogniser));
        }
        await wait(STEP_MS);
      }
      for (const recogniser of watching) {
        if (isOver(recogniser)) continue;
        tellTouch(recogniser, TOUCH.up);
        move(recogniser, recogniser.state === STATE.active ? STATE.ended : STATE.failed);
      }
    },
  };
};
