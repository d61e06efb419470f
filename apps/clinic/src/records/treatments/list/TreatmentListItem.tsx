import { isSameYear } from 'date-fns';
import { memo } from 'react';
import { View, type ViewProps } from 'react-native';
import { Icon } from '../../../components/Icon';
import { LabelChip } from '../../../components/LabelChip';
import { ListDetailItem } from '../../../components/lists/ListDetailItem';
import { StyledCurrency } from '../../../components/money/StyledCurrency';
import { SensitiveText } from '../../../components/sensitive/SensitiveText';
import { Text } from '../../../components/Text';
import { useGetAccessibleColors } from '../../../components/useGetAccessibleColors';
import { useIsAtLeast } from '../../../components/viewport';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { getFullName } from '../../../utils/getFullName';
import { generateStableHexColor } from '../../../utils/labelColorUtils';
import { mergeClasses } from '../../../utils/mergeClasses';
import { getTreatmentPaymentState } from '../../money/treatmentPaymentState';
import { ToothIcon } from '../../teeth/ToothIcon';
import { TreatmentStatusPicker } from '../status/TreatmentStatusPicker';
import { getTreatmentStatus, type TreatmentStatus } from '../status/treatmentStatus';
import { TreatmentTeethLabel } from '../TreatmentTeethLabel';
import type { PatientTreatmentRow } from './patientTreatmentRow';
import { TreatmentPaymentStatusLine } from './TreatmentPaymentStatusLine';

type Props = {
  treatment: PatientTreatmentRow;
  /** The row's place in the list, from 0. */
  index: number;
  /** Without it the status is only shown. */
  onStatusChange?: (treatment: PatientTreatmentRow, status: TreatmentStatus) => void;
  onPress?: (treatment: PatientTreatmentRow) => void;
};

/** Wide spaces: close to a number it would be one of its zeros. */
const DOT = '\u2002·\u2002';

/** A treatment in a list: what was done, then where and when, then how much, and what is left of it. */
export const TreatmentListItem = memo(({ treatment, index, onStatusChange, onPress }: Props) => {
  const { id, labels, tooth_ids, treatment_type_id } = treatment;
  const hasColumns = useIsAtLeast('xl');
  const { border: serviceColor } = useGetAccessibleColors()(
    treatment_type_id && generateStableHexColor(treatment_type_id),
  );
  const date = useTreatmentDate(treatment.starts_at);
  const doctor = getFullName({
    first_name: treatment.assigned_organization_member_user_first_name,
    last_name: treatment.assigned_organization_member_user_last_name,
  });
  const service = treatment.treatment_type_name || 'معالجة بدون اسم';
  const facts = [date, doctor].filter(Boolean).join(DOT);

  const name = (
    <Text numberOfLines={1} className="shrink font-medium">
      {service}
    </Text>
  );
  const status = (
    <TreatmentStatusPicker
      status={getTreatmentStatus(treatment)}
      readOnly={!onStatusChange}
      onStatusChange={(chosen) => onStatusChange?.(treatment, chosen)}
    />
  );
  const teeth = tooth_ids.length > 0 && (
    <View className="min-w-0 shrink flex-row items-center gap-1">
      <Icon as={ToothIcon} className="size-3.5 text-typography-500" />
      <TreatmentTeethLabel
        toothIdsArray={tooth_ids}
        size="xs"
        bold={false}
        hasTooltip={false}
        textClassName="text-typography-500"
      />
    </View>
  );
  const price = treatment.amount !== null && (
    // Cut off, the old Syrian pound reads as the new one, which is worth a hundred of it.
    <StyledCurrency
      amount={treatment.amount}
      currency={treatment.currency}
      numberOfLines={hasColumns ? undefined : 1}
    />
  );
  const payment = treatment.remaining_amount !== null && (
    <TreatmentPaymentStatusLine
      state={getTreatmentPaymentState({ ...treatment, remainingAmount: treatment.remaining_amount })}
      currency={treatment.currency}
    />
  );

  return (
    <ListDetailItem
      testID={`treatment-row-${id}`}
      variant={index % 2 === 1 ? 'odd' : 'even'}
      onPress={onPress && (() => onPress(treatment))}
      label={service}
      media={
        <Passive
          className={mergeClasses('size-2.5 rounded-full', !hasColumns && 'mt-2 self-start')}
          style={{ backgroundColor: serviceColor }}
        />
      }
      wrapMainWithText={false}
      main={
        hasColumns ? (
          <AroundControls className="flex-row items-center gap-4">
            <Passive className="min-w-0 flex-[2]">
              <View className="flex-row items-center gap-2">
                {name}
                {labels.map((label) => (
                  <LabelChip key={label.id} label={label} className="shrink" />
                ))}
              </View>
              {teeth}
            </Passive>
            <Passive className="min-w-0 flex-1">
              <SensitiveText numberOfLines={1} className="text-sm text-typography-700">
                {doctor}
              </SensitiveText>
            </Passive>
            <Passive className="min-w-0 flex-1">
              <Text numberOfLines={1} className="text-sm text-typography-700">
                {date}
              </Text>
            </Passive>
            <AroundControls className="w-24 items-start">{status}</AroundControls>
            <Passive className="w-48 items-end">
              {price}
              {payment}
            </Passive>
          </AroundControls>
        ) : (
          // Each line has an end of its own: a long payment does not shorten the name.
          <AroundControls>
            <AroundControls className="flex-row items-center gap-2">
              <Passive className="min-w-0 shrink">{name}</Passive>
              {status}
              <Passive className="ms-auto">{price}</Passive>
            </AroundControls>
            <Passive className="flex-row items-center justify-between gap-3">
              <View className="min-w-0 shrink flex-row items-center">
                {teeth}
                <SensitiveText numberOfLines={1} className="min-w-0 shrink text-typography-500 text-xs">
                  {facts && (teeth ? DOT : '') + facts}
                </SensitiveText>
              </View>
              <View className="shrink-0">{payment}</View>
            </Passive>
          </AroundControls>
        )
      }
    />
  );
});

/** Is no control: a press on it is one on the row. */
const Passive = (props: ViewProps) => <View pointerEvents="none" {...props} />;
/** The same, but for the controls that stand in it. */
const AroundControls = (props: ViewProps) => <View pointerEvents="box-none" {...props} />;

/** The day on which a treatment began; the year only where it is another. */
const useTreatmentDate = (startsAt: string | null) => {
  const { dayMonthFormatter, regularFormatter } = useLocale();
  if (!startsAt) return undefined;
  return (isSameYear(startsAt, new Date()) ? dayMonthFormatter : regularFormatter).format(new Date(startsAt));
};
