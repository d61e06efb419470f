export type TabBarMode = {
  placement: 'bottom' | 'side';
  labelPlacement: 'below' | 'beside';
  isTouch: boolean;
};

export const SIDE_PLACEMENT_MIN_ASPECT_RATIO = 1;
/** A computer's window at 400% zoom is low, but too narrow for a bar at its side. */
const SIDE_PLACEMENT_MIN_WIDTH = 480;
export const BESIDE_LABEL_MIN_WIDTH = 1100;

type Input = { width: number; height: number; isTouch: boolean };

/** Portrait and narrow windows have the bar at the bottom, all others at the side. */
export const resolveTabBarMode = ({ width, height, isTouch }: Input): TabBarMode => {
  const ratio = height > 0 ? width / height : 0;
  const hasRoomBeside = ratio >= SIDE_PLACEMENT_MIN_ASPECT_RATIO && width >= SIDE_PLACEMENT_MIN_WIDTH;
  const placement = hasRoomBeside ? 'side' : 'bottom';
  const labelPlacement = placement === 'side' && width >= BESIDE_LABEL_MIN_WIDTH ? 'beside' : 'below';
  return { placement, labelPlacement, isTouch };
};
