import { View } from 'react-native';

export type BlockButtonProps = { id: string | undefined; column: number; label: string };

/**
 * What readers of the screen and the keyboard find of a block. It lies over what the block shows, not around it: a
 * button must not hold other controls, as some blocks do.
 */
export const BlockButton = ({ label }: BlockButtonProps) => (
  <View accessible role="button" aria-label={label} pointerEvents="none" className="absolute inset-0" />
);
