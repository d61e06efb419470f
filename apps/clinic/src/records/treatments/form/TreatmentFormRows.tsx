import { type ReactNode, useDeferredValue } from 'react';
import { View } from 'react-native';
import { useIsMobile } from '#/components/viewport';
import { mergeClasses } from '#/utils/mergeClasses';

type Field =
  'service' | 'teeth' | 'labels' | 'amount' | 'currency' | 'doctor' | 'profit' | 'expense' | 'start' | 'end' | 'notes';
type Rows = readonly (readonly Field[])[];

const NARROW: Rows = [
  ['service'],
  ['teeth'],
  ['labels'],
  ['amount', 'currency'],
  ['doctor'],
  ['profit'],
  ['expense'],
  ['start', 'end'],
  ['notes'],
];
const WIDE: Rows = [
  ['service', 'teeth'],
  ['amount', 'currency'],
  ['doctor', 'labels'],
  ['profit', 'expense'],
  ['start', 'end'],
  ['notes'],
];

const ROWS_IN_SIGHT = 6;

/** Arranges the fields of the treatment form in rows. A field that is false is left out. */
export function TreatmentFormRows({ fields }: { fields: Readonly<Record<Field, ReactNode>> }) {
  const isMobile = useIsMobile();
  // On phones, only the visible rows are rendered first, so that the form opens sooner; the others follow at once.
  const isWhole = useDeferredValue(true, !isMobile);
  const rows = isMobile ? NARROW : WIDE;
  return (
    <View className={isWhole ? undefined : 'pb-96'}>
      {rows.slice(0, isWhole ? rows.length : ROWS_IN_SIGHT).map((row) => (
        <View key={row.join()} className={mergeClasses('flex-row', isMobile ? 'gap-x-3' : 'gap-x-6')}>
          {row.map(
            (name) =>
              fields[name] && (
                <View
                  key={name}
                  className={mergeClasses('min-w-0 basis-0', isMobile && name === 'amount' ? 'grow-[1.4]' : 'grow')}
                >
                  {fields[name]}
                </View>
              ),
          )}
        </View>
      ))}
    </View>
  );
}
