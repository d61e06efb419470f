import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';

type Props = {
  /** The sides on which more of the row lies: `useShownInRow` knows them. */
  hidden: { left: boolean; right: boolean };
  /** The colour of what the row stands on. */
  ground?: string;
};

/** Lets a row fade out where it goes on beyond its edge. Stands after the row, in a box that both fill. */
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
