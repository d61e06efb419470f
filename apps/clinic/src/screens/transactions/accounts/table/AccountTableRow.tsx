import type { Href } from 'expo-router';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SearchHighlightedText } from '../../../../components/HighlightedText';
import { ListDetailItem } from '../../../../components/lists/ListDetailItem';
import { SensitiveText } from '../../../../components/sensitive/SensitiveText';
import { Text } from '../../../../components/Text';
import { useIsAtLeast } from '../../../../components/viewport';
import { useInSight } from '../../../../library/lists/paging/rowsInSight';
import { useShortDate } from '../../../../library/locale/useShortDate';
import { ArchivedPatientBadge } from '../../../../records/patients/ArchivedPatientBadge';
import { TreatmentTeeth } from '../../../../records/treatments/TreatmentTeeth';
import type { ToothIdsArray } from '../../../../records/treatments/useTreatmentToothIds';
import { getFullName } from '../../../../utils/getFullName';
import { AccountTableLine } from './AccountTableLine';

type Props = {
  row: {
    id: string;
    patient_first_name: string | null;
    patient_last_name: string | null;
    patient_archived_at: string | null;
    tooth_ids_array: ToothIdsArray;
  };
  /** The row's place in the list, from 0. */
  index: number;
  /** What was done. */
  name: string;
  /** What else tells it apart, beside the patient. */
  detail?: string | null;
  date: string | null;
  searchTerm: string;
  /** May be a control. */
  status: ReactNode;
  /** What the account's share was worked out from. */
  price?: ReactNode;
  /** What the lab or the doctor earned. */
  earned: ReactNode;
  paid: ReactNode;
  remaining: ReactNode;
  /** Without one, its place stays free. */
  menu?: ReactNode;
  href?: Href;
  onOpen?: (index: number) => void;
  testID: string;
};

/** One thing that a lab or a doctor is paid for: in columns where there is room for them, else on three lines. */
export function AccountTableRow({
  row,
  index,
  name,
  detail,
  date,
  searchTerm,
  status,
  price,
  earned,
  paid,
  remaining,
  menu,
  href,
  onOpen,
  testID,
}: Props) {
  useInSight(row.id);
  const hasColumns = useIsAtLeast('xl');
  const shortDate = useShortDate();
  const day = date && shortDate(date);
  const patient = getFullName({ first_name: row.patient_first_name, last_name: row.patient_last_name });
  const details = [patient, detail, !hasColumns && day].filter(Boolean).join(' · ');

  const what = (
    <View pointerEvents="none" className="max-w-full flex-row items-center gap-2">
      <SearchHighlightedText text={name} searchTerm={searchTerm} numberOfLines={1} className="shrink font-medium" />
      <TreatmentTeeth toothIdsArray={row.tooth_ids_array} />
    </View>
  );
  const who = (
    <View pointerEvents="none" className="max-w-full flex-row items-center gap-2">
      <SearchHighlightedText
        textComponent={SensitiveText}
        text={details}
        searchTerm={searchTerm}
        numberOfLines={1}
        className="shrink text-typography-500 text-xs"
      />
      {row.patient_archived_at && <ArchivedPatientBadge />}
    </View>
  );
  const amounts = [price, earned, paid, remaining].filter((amount) => amount !== undefined);
  return (
    <ListDetailItem
      testID={testID}
      variant={index % 2 === 1 ? 'odd' : 'even'}
      label={[name, patient].filter(Boolean).join(' · ')}
      wrapMainWithText={false}
      main={
        hasColumns ? (
          <AccountTableLine
            cells={[
              <View key="what" pointerEvents="none" className="max-w-full">
                {what}
                {who}
              </View>,
              <Text key="date" numberOfLines={1} className="text-sm text-typography-700">
                {day}
              </Text>,
              status,
              ...amounts,
            ]}
          />
        ) : (
          <View pointerEvents="box-none">
            <Ends start={what} end={earned} />
            <Ends start={who} end={remaining} />
            <Ends start={status} end={price} />
          </View>
        )
      }
      actions={menu ?? <View className="size-8" />}
      href={href}
      onActivate={href && onOpen ? () => onOpen(index) : undefined}
    />
  );
}

const Ends = ({ start, end }: { start: ReactNode; end: ReactNode }) => (
  <View pointerEvents="box-none" className="flex-row items-center justify-between gap-3">
    <View pointerEvents="box-none" className="min-w-0 shrink">
      {start}
    </View>
    <View pointerEvents="none" className="shrink-0">
      {end}
    </View>
  </View>
);
