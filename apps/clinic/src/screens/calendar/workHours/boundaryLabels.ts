import type { OrdinalFormatter } from '#/utils/arabicOrdinal';
import type { BoundaryMarker } from './dayProfile';

const HEADS: Readonly<Record<BoundaryMarker['kind'], string>> = {
  'day-start': 'بداية وقت',
  'day-end': 'نهاية وقت',
  'period-start': 'بداية فترة',
  'period-end': 'نهاية فترة',
};

/** Between them stands whose hours they are: "بداية فترة", "الثانية". */
export const boundaryLabelParts = (
  { kind, period }: Pick<BoundaryMarker, 'kind' | 'period'>,
  ordinal: OrdinalFormatter,
) => ({
  head: HEADS[kind],
  tail: kind === 'period-start' || kind === 'period-end' ? ordinal(period, { gender: 'feminine' }) : '',
});

/** Of the clinic's hours: "بداية فترة الدوام الثانية". */
export const boundaryLabelText = (...given: Parameters<typeof boundaryLabelParts>) => {
  const { head, tail } = boundaryLabelParts(...given);
  return [head, 'الدوام', tail].join(' ').trim();
};
