/** The SVG circle of a ring within a square. It begins at the top and runs in reading direction, from right to left. */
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
  /** The side of the square around the ring, in pixels. */
  size: number;
  thickness: number;
  color: string;
  /** The filled share of the ring, from 0 to 1. */
  share: number;
};
