import type { Host, Members } from '../natives/host.ts';

/** A view. React Native never changes one: it makes a copy, and puts it in its place. */
export type Shown = {
  /** The number of the view, which all copies share. */
  tag: number;
  kind: string;
  props: Record<string, unknown>;
  children: Shown[];
  /** What React Native knows the view by when an event comes. */
  owner: unknown;
};

type Dispatch = (owner: unknown, event: string, payload: unknown) => void;

/** The size of a usual phone, in points. */
export const WINDOW = { width: 390, height: 844 };
const BAR_HEIGHT = 24;
const INSETS = { top: BAR_HEIGHT, bottom: BAR_HEIGHT, left: 0, right: 0 };

/** Anything without a size of its own is taken for a line of a list, or for what fills the screen. */
const LINE_HEIGHT = 56;

/** Whether it lies over the others, as an Android phone's dialogs do. */
const isWindow = ({ kind }: Shown) => kind === 'RCTModalHostView';

const isHidden = ({ kind, props }: Shown) =>
  props.display === 'none' || (kind === 'RNSScreen' && props.activityState === 0);

const sizeOf = ({ props }: Shown) => ({
  width: typeof props.width === 'number' ? props.width : WINDOW.width,
  height:
    typeof props.height === 'number'
      ? props.height
      : props.flex || props.flexGrow
        ? WINDOW.height - 2 * LINE_HEIGHT
        : LINE_HEIGHT,
});

/**
 * The stand-in for Fabric, which draws: it keeps what the application wants to be seen, and tells it how large that has
 * become. Nothing is really laid out: sizes are those that the application asks for, or guessed.
 */
export const makeScreen = ({ system, global, guard, toPhone }: Host) => {
  const roots = new Map<number, Shown[]>();
  const modals = { open: new Set<number>(), refused: new Set<number>() };
  const measured = new Set<number>();
  let dispatch: Dispatch = () => {};

  const tell = (shown: Shown, event: string, payload: object) =>
    guard(() => dispatch(shown.owner, event, toPhone(payload)))();

  /** All that can be seen, from the back to the front, each with what it lies in. */
  const look = (): [Shown, Shown[]][] => {
    const found: [Shown, Shown[]][] = [];
    const visit = (shown: Shown, around: Shown[]) => {
      if (isHidden(shown) || modals.refused.has(shown.tag)) return;
      found.push([shown, around]);
      for (const child of shown.children) visit(child, [shown, ...around]);
    };
    for (const shown of [...roots.values()].flat()) visit(shown, []);
    return found;
  };

  type Focus = { field: Shown; selected: unknown };
  /** The field that has the focus in each window, which keeps it while other windows lie over that one. */
  const focused = new Map<number, Focus>();
  const windowOf = ({ tag }: Shown) => {
    const [, around = []] = look().find(([shown]) => shown.tag === tag) ?? [];
    return around.find(isWindow)?.tag ?? 0;
  };
  const leaveField = (field: Shown) => {
    const place = windowOf(field);
    if (focused.get(place)?.field.tag !== field.tag) return;
    focused.delete(place);
    tell(field, 'topBlur', { target: field.tag });
  };
  const enterField = (field: Shown) => {
    const place = windowOf(field);
    const former = focused.get(place)?.field;
    // Only a field that gets the focus selects its text.
    if (former?.tag === field.tag) return;
    if (former) leaveField(former);
    focused.set(place, { field, selected: field.props.selectTextOnFocus ? field.props.text : undefined });
    tell(field, 'topFocus', { target: field.tag });
  };

  /** An iPhone opens no second modal beside one that is open, and doesn't try again when that has gone. */
  const openModals = () => {
    const isModal = (shown: Shown) => isWindow(shown) && shown.props.visible === true;
    const wanted = look().filter(([shown]) => isModal(shown));
    const placeOf = (tag: number) => wanted.find(([shown]) => shown.tag === tag)?.[1].find(isModal)?.tag;
    const open = new Set(wanted.map(([{ tag }]) => tag).filter((tag) => modals.open.has(tag)));
    for (const [{ tag }] of wanted) {
      if (open.has(tag)) continue;
      const isTaken = [...open].some((other) => placeOf(other) === placeOf(tag));
      (isTaken ? modals.refused : open).add(tag);
    }
    modals.open = open;
  };

  /** Whether each window that lies over the others is there. */
  const windows = new Map<number, boolean>();
  const tellWindow = (shown: Shown) => {
    const isThere = shown.props.visible !== false;
    if (windows.get(shown.tag) === isThere) return;
    windows.set(shown.tag, isThere);
    tell(shown, isThere ? 'topShow' : 'topDismiss', {});
  };

  const tellSizes = () => {
    for (const [shown] of look()) {
      if (isWindow(shown)) tellWindow(shown);
      if (measured.has(shown.tag)) continue;
      if (shown.kind === 'RNCSafeAreaProvider') {
        measured.add(shown.tag);
        tell(shown, 'topInsetsChange', { insets: INSETS, frame: { x: 0, y: 0, ...WINDOW } });
      } else if (shown.props.onLayout) {
        measured.add(shown.tag);
        tell(shown, 'topLayout', { layout: { x: 0, y: 0, ...sizeOf(shown) }, target: shown.tag });
      }
    }
  };

  /**
   * Makes a view without enumerable members: React Native's animations look into views, and find nothing on a phone.
   */
  const draw = (shown: Shown): Shown => {
    const hidden = Object.entries(shown).map(([key, value]) => [key, { value }]);
    return Object.defineProperties(new global.Object() as Shown, Object.fromEntries(hidden));
  };
  const copy = ({ tag, kind, props, children, owner }: Shown, { props: newProps = {}, isEmpty = false } = {}) =>
    draw({ tag, kind, props: { ...props, ...newProps }, children: isEmpty ? [] : [...children], owner });
  type Measured = (x: number, y: number, width: number, height: number, pageX: number, pageY: number) => void;

  /** The functions that React Native calls, by its names. */
  const fabric: Members = {
    createNode: (tag: number, kind: string, _root: number, props: object, owner: unknown) =>
      draw({ tag, kind, props: { ...props }, children: [], owner }),
    cloneNode: (shown: Shown) => copy(shown),
    cloneNodeWithNewChildren: (shown: Shown) => copy(shown, { isEmpty: true }),
    cloneNodeWithNewProps: (shown: Shown, props: object) => copy(shown, { props }),
    cloneNodeWithNewChildrenAndProps: (shown: Shown, props: object) => copy(shown, { props, isEmpty: true }),
    createChildSet: (): Shown[] => [],
    appendChild: (parent: Shown, child: Shown) => {
      parent.children.push(child);
      return parent;
    },
    appendChildToSet: (set: Shown[], child: Shown) => void set.push(child),
    completeRoot: (root: number, set: Shown[]) => {
      roots.set(root, set);
      if (system === 'ios') openModals();
      setImmediate(tellSizes);
    },
    registerEventHandler: (handler: Dispatch) => {
      dispatch = handler;
    },
    measure: (shown: Shown, answer: Measured) => {
      const { width, height } = sizeOf(shown);
      answer(0, 0, width, height, 0, 0);
    },
    measureInWindow: (shown: Shown, answer: Measured) => {
      const { width, height } = sizeOf(shown);
      answer(0, 0, width, height, 0, 0);
    },
    measureLayout: (shown: Shown, _other: Shown, _failed: () => void, answer: Measured) => {
      const { width, height } = sizeOf(shown);
      answer(0, 0, width, height, 0, 0);
    },
    getBoundingClientRect: (shown: Shown) => [0, 0, sizeOf(shown).width, sizeOf(shown).height],
    compareDocumentPosition: () => 0,
    unstable_DefaultEventPriority: 32,
    unstable_DiscreteEventPriority: 2,
    unstable_ContinuousEventPriority: 8,
    unstable_IdleEventPriority: 268435456,
    unstable_getCurrentEventPriority: () => 32,
    dispatchCommand: (shown: Shown, command: string) => {
      if (command === 'focus') setImmediate(enterField, shown);
      if (command === 'blur') setImmediate(leaveField, shown);
    },
    // Nobody sees what these do.
    configureNextLayoutAnimation: () => {},
    findNodeAtPoint: () => {},
    findShadowNodeByTag_DEPRECATED: () => null,
    sendAccessibilityEvent: () => {},
    setIsJSResponder: () => {},
    setNativeProps: () => {},
  };

  return {
    fabric,
    look,
    tell,
    enterField,
    leaveField,
    /** What stands in the field that has the focus once this was typed: it takes the place of what is selected. */
    typed: (text: string, field: Shown) => {
      const { text: former } = field.props;
      return former === focused.get(windowOf(field))?.selected ? text : `${former ?? ''}${text}`;
    },
  };
};

export type Screen = ReturnType<typeof makeScreen>;
