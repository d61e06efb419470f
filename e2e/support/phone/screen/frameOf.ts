import { type Shown, WINDOW } from './makeScreen.ts';

type Frame = { x: number; y: number; width: number; height: number };

const inPoints = (size: unknown, whole: number): number | undefined => {
  if (typeof size === 'number') return size;
  return typeof size === 'string' && size.endsWith('%') ? (Number.parseFloat(size) / 100) * whole : undefined;
};
const widthIn = (room: Frame) => (shown: Shown) => inPoints(shown.props.width, room.width) ?? 0;
const sum = (sizes: readonly number[]) => sizes.reduce((total, size) => total + size, 0);

/** The frame of an absolute position, given by distances from the sides of `outer`. The start is at the right. */
const placed = ({ props }: Shown, outer: Frame): Frame => {
  const top = inPoints(props.top ?? props.inset, outer.height);
  const bottom = inPoints(props.bottom ?? props.inset, outer.height);
  const right = inPoints(props.start ?? props.right ?? props.inset, outer.width);
  const left = inPoints(props.end ?? props.left ?? props.inset, outer.width);
  const width = inPoints(props.width, outer.width) ?? outer.width - (left ?? 0) - (right ?? 0);
  const height = inPoints(props.height, outer.height) ?? outer.height - (top ?? 0) - (bottom ?? 0);
  return {
    x: outer.x + (right === undefined && left !== undefined ? left : outer.width - (right ?? 0) - width),
    y: outer.y + (top ?? (bottom === undefined ? 0 : outer.height - bottom - height)),
    width,
    height,
  };
};

/** The frame of a part of a row. Without a width of its own, it gets what the others leave. */
const inRow = (shown: Shown, row: Shown, room: Frame): Frame => {
  const place = row.children.findIndex(({ tag }) => tag === shown.tag);
  const before = sum(row.children.slice(0, place).map(widthIn(room)));
  const after = sum(row.children.slice(place + 1).map(widthIn(room)));
  const width = inPoints(shown.props.width, room.width) ?? room.width - before - after;
  return { ...room, x: room.x + room.width - before - width, width };
};

/**
 * Where something lies in the window, as far as that can be said without laying all out: right for what has a place and
 * a size of its own, as everything on the calendar has. The rest is taken to fill what it lies in.
 */
export const frameOf = (shown: Shown, around: readonly Shown[]): Frame => {
  const [outer, ...others] = around;
  if (!outer) return { x: 0, y: 0, ...WINDOW };
  const frame = frameOf(outer, others);
  if (shown.props.position === 'absolute') return placed(shown, frame);
  const padding = inPoints(outer.props.paddingEnd, frame.width) ?? 0;
  const room = { ...frame, x: frame.x + padding, width: frame.width - padding };
  const height = inPoints(shown.props.height, room.height) ?? room.height;
  return { ...(outer.props.flexDirection === 'row' ? inRow(shown, outer, room) : room), height };
};
