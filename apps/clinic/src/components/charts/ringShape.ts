/** Of a ring that is drawn in a square: from the top on, in reading direction. */
export const ringShape = (size: number, thickness: number) => {
  const radius = (size - thickness) / 2;
  return {
    circle: {
      cx: size / 2,
      cy: size / 2,
      r: radius,
      fill: 'none',
      strokeWidth: thickness,
      transform: `matrix(0 -1 -1 0 ${size} ${size})`,
    },
    length: 2 * Math.PI * radius,
  };
};

export type MovingArcProps = {
  /** Of the square around the ring, in pixels. */
  size: number;
  thickness: number;
  color: string;
  /** Of the whole ring, from 0 to 1. */
  share: number;
};
