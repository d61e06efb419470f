import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';

type Props = {
  /** The sides on which the row goes on out of sight, as `useShownInRow` returns them. */
  hidden: { left: boolean; right: boolean };
  /** The class of the row's background colour. */
  ground?: string;
};

/** Fades out the edges beyond which a row goes on. Place it after the row, in a box that both fill. */
export const FadingEdges = ({ hidden, ground = 'from-background-0' }: Props) => (
  <>
    {hidden.left && (
      <View
        className={mergeClasses(
          'pointer-events-none absolute inset-y-0 left-0 w-8 bg-linear-to-r to-transparent',
          ground,
        )}
      />
    )}
    {hidden.right && (
      <View
        className={mergeClasses(
          'pointer-events-none absolute inset-y-0 right-0 w-8 bg-linear-to-l to-transparent',
          ground,
        )}
      />
    )}
  </>
);
