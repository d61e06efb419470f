/** Where a dial was touched; its positions are counted from twelve o'clock, clockwise. */
export const positionAt = ({
  x,
  y,
  center,
  segments,
  innerBelow = 0,
}: {
  x: number;
  y: number;
  center: number;
  segments: number;
  /** The inner ring lies within this distance from the centre. */
  innerBelow?: number;
}) => {
  const degrees = ((Math.atan2(x - center, center - y) * 180) / Math.PI + 360) % 360;
  // Rounded first: the arithmetic of angles is never exactly half-way.
  const steps = Number(((degrees / 360) * segments).toFixed(6));
  return { position: Math.round(steps) % segments, isInner: Math.hypot(x - center, y - center) < innerBelow };
};

/** The point of a position at a distance from the dial's centre. */
export const pointOf = (position: number, segments: number, radius: number) => {
  const angle = (position / segments) * 2 * Math.PI;
  return { x: radius * Math.sin(angle), y: -radius * Math.cos(angle) };
};

/** The diameter of a number's touch target. */
export const NUMBER_SIZE = 36;

/** The position whose number was tapped, if any: a tap on "30" means 30, also if its exact angle is that of 29. */
export const numberAt = ({
  x,
  y,
  center,
  segments,
  interval,
  radius,
}: {
  x: number;
  y: number;
  center: number;
  segments: number;
  interval: number;
  radius: number;
}) => {
  const { position } = positionAt({ x, y, center, segments: segments / interval });
  const point = pointOf(position * interval, segments, radius);
  const distance = Math.hypot(center + point.x - x, center + point.y - y);
  return distance <= NUMBER_SIZE / 2 ? position * interval : undefined;
};

/** With a 24-hour clock the afternoon stands on the inner ring. */
export const hourOnDial = (hour: number, is24Hour: boolean) => ({
  position: hour % 12,
  isInner: is24Hour && hour >= 12,
});

export const chooseHour = ({
  position,
  isInner,
  is24Hour,
  hour,
}: {
  position: number;
  isInner: boolean;
  is24Hour: boolean;
  /** The hour so far: without a 24-hour clock, its half of the day is kept. */
  hour: number;
}) => {
  const isAfternoon = is24Hour ? isInner : hour >= 12;
  return (position % 12) + (isAfternoon ? 12 : 0);
};

/** How far from a dial's centre its parts lie, and how large it is. */
export type DialMeasures = Readonly<
  Record<'size' | 'numbers' | 'innerNumbers' | 'innerBelow' | 'ticks' | 'hand' | 'innerHand', number>
>;

/** A dial as large as can be: its hand ends in the chosen number, and its ticks lie at its edge. */
export const dialMeasures = (size: number): DialMeasures => {
  const numbers = size / 2 - 24;
  const innerNumbers = numbers * 0.62;
  return {
    size,
    numbers,
    innerNumbers,
    innerBelow: (numbers + innerNumbers) / 2,
    ticks: size / 2 - 4,
    hand: numbers,
    innerHand: innerNumbers,
  };
};

/** A dial with air around it, whose numbers stand outside its ticks. */
export const airyDialMeasures = (width: number, height: number): DialMeasures => {
  const radius = (Math.min(width, height) - 40) / 2.8;
  return {
    size: width,
    numbers: radius + 10,
    innerNumbers: radius * 0.9 - 35,
    innerBelow: radius * 0.95,
    ticks: radius - 12,
    hand: radius - 20,
    innerHand: radius * 0.9,
  };
};
