export type TabBarMode = {
  placement: 'bottom' | 'side';
  labelPlacement: 'below' | 'beside';
  isTouch: boolean;
};

export const SIDE_PLACEMENT_MIN_ASPECT_RATIO = 1;
export const BESIDE_LABEL_MIN_WIDTH = 1100;

type Input = { width: number; height: number; isTouch: boolean };

/** Upright windows have the bar below their screens, all others beside them. */
export const resolveTabBarMode = ({ width, height, isTouch }: Input): TabBarMode => {
  const ratio = height > 0 ? width / height : 0;
  const placement = ratio >= SIDE_PLACEMENT_MIN_ASPECT_RATIO ? 'side' : 'bottom';
  const labelPlacement = placement === 'side' && width >= BESIDE_LABEL_MIN_WIDTH ? 'beside' : 'below';
  return { placement, labelPlacement, isTouch };
};
