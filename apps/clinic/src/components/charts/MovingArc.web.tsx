import { type MovingArcProps, ringShape } from './ringShape';

/** The filled part of a ring, within an `Svg`. It moves to each new length. */
export function MovingArc({ size, thickness, color, share }: MovingArcProps) {
  const { circle, length } = ringShape(size, thickness);
  return (
    <circle
      {...circle}
      className="transition-[stroke-dashoffset] duration-400 motion-reduce:transition-none"
      stroke={color}
      strokeLinecap="round"
      strokeDasharray={length}
      strokeDashoffset={length * (1 - share)}
    />
  );
}
