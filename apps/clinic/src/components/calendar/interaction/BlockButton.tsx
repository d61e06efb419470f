import { View } from 'react-native';

export type BlockButtonProps = { id: string | undefined; column: number; label: string };

/**
 * The button by which screen readers and the keyboard reach a block. It lies over the block's content, not around it:
 * a button must not contain other controls, as some blocks do.
 */
export const BlockButton = ({ label }: BlockButtonProps) => (
  <View accessible role="button" aria-label={label} pointerEvents="none" className="absolute inset-0" />
);
