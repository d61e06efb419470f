import { View } from 'react-native';
import { dayPercent } from '../cells';

type Props = {
  /** The lines' places in ascending order, as parts of `whole`. */
  places: readonly number[];
  whole: number;
  /** The lines' colour, and whether they are dashed. */
  className: string;
};

/**
 * Lines over the full width of a day or page, which must clip its overflow. Each box draws two lines, as its upper and
 * its lower border: an iPhone draws dashes only where all four borders have them.
 */
export const LinesAcross = ({ places, whole, className }: Props) =>
  places.map((place, index) =>
    index % 2 ? null : (
      <View
        key={place}
        className={`absolute -start-1 -end-1 -mb-px border ${className}`}
        style={{ top: dayPercent(place, whole), bottom: dayPercent(whole - (places[index + 1] ?? whole), whole) }}
      />
    ),
  );
