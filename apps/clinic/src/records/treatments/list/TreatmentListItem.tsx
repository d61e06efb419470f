import type { Href } from 'expo-router';
import { memo, type ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { CheckboxBox } from '#/components/Checkbox';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { LabelChip } from '#/components/LabelChip';
import { ActionsMenu, type MenuAction } from '#/components/layers/ActionsMenu';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { DOT, WholeParts } from '#/components/lists/WholeParts';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { useHasRoomForColumns, useIsAtLeast } from '#/components/viewport';
import { useInSight } from '#/library/lists/paging/rowsInSight';
import { useShortDate } from '#/library/locale/useShortDate';
import { getTreatmentPaymentState } from '#/records/money/treatmentPaymentState';
import { ArchivedPatientBadge } from '#/records/patients/ArchivedPatientBadge';
import { NamesakeNumber } from '#/records/patients/namesakes/NamesakeNumber';
import { useNamesakeText } from '#/records/patients/namesakes/useNamesakeText';
import { getTreatmentTypeAccentColor } from '#/records/services/treatmentTypeHexColor';
import { getFullName } from '#/utils/getFullName';
import { mergeClasses } from '#/utils/mergeClasses';
import { TreatmentStatusPicker } from '../status/TreatmentStatusPicker';
import { getTreatmentStatus, type TreatmentStatus } from '../status/treatmentStatus';
import { TreatmentTeeth } from '../TreatmentTeeth';
import { useOpenTreatmentInMiniApp } from '../workspace/useOpenTreatmentInMiniApp';
import type { PatientTreatmentRow } from './patientTreatmentRow';
import { TreatmentPaymentStatusLine } from './TreatmentPaymentStatusLine';

type ContentProps = {
  treatment: PatientTreatmentRow;
  /** Shown in lists with treatments of several patients. */
  patientName?: string;
  /** Tells the patient from others of the same name. */
  patientNumber?: string | null;
  isPatientArchived?: boolean;
  searchTerm?: string;
  /** Without it, the status is read-only. */
  onStatusChange?: (treatment: PatientTreatmentRow, status: TreatmentStatus) => void;
  /** Adds a button to convert an overpayment to the patient's credit. */
  onConvertOverpayment?: (treatment: PatientTreatmentRow) => void;
  /** The button that opens and closes `labWorkList`, which is shown below the row. */
  labWorkTrigger?: ReactNode;
};

type Props = ContentProps & {
  /** The row's index in the list. */
  index: number;
  /** The URL of the treatment's page. */
  href?: Href;
  /** Called with the row's index before the treatment is opened. */
  onOpen?: (index: number) => void;
  /** The entries of the row's menu. A row without entries leaves the space empty, so that the amounts stay aligned. */
  menu?: (treatment: PatientTreatmentRow) => readonly MenuAction[];
  /** Set while treatments are being selected: pressing the row then only toggles its selection. */
  isSelected?: boolean;
  onSelectToggle?: (treatment: PatientTreatmentRow) => void;
  labWorkList?: ReactNode;
};

/** A treatment in a list, with its service, teeth, doctor, date, status, price and payment state. */
export const TreatmentListItem = memo(
  ({ index, href, onOpen, menu, isSelected, onSelectToggle, labWorkList, ...content }: Props) => {
    const { treatment, patientName, patientNumber, labWorkTrigger } = content;
    const { id, treatment_type_id } = treatment;
    useInSight(id);
    const isSelecting = isSelected !== undefined;
    const writeNumber = useNamesakeText();
    const openHere = useOpenTreatmentInMiniApp();
    const hasColumns = useIsAtLeast('xl');
    const isTriggerBelow = !useHasRoomForColumns();
    const serviceColor = getTreatmentTypeAccentColor(treatment_type_id, useGetAccessibleColors());
    const service = treatment.treatment_type_name || 'معالجة بدون اسم';
    const entries = menu?.(treatment) ?? [];
    const variant = index % 2 === 1 ? 'odd' : 'even';

    // A treatment without a service has no page.
    const page = treatment_type_id ? href : undefined;
    const row = (
      <ListDetailItem
        testID={`treatment-row-${id}`}
        variant={variant}
        label={[patientName, writeNumber(patientNumber), service].filter(Boolean).join(DOT)}
        media={
          isSelecting ? (
            // As wide as the dot that it replaces, so that the text does not move.
            <Passive className="-mx-1.25">
              <CheckboxBox isChecked={isSelected} />
            </Passive>
          ) : (
            <Passive
              className={mergeClasses('size-2.5 rounded-full', !hasColumns && 'mt-2 self-start')}
              style={{ backgroundColor: serviceColor }}
            />
          )
        }
        wrapMainWithText={false}
        main={
          <RowContent
            {...content}
            labWorkTrigger={!isTriggerBelow && labWorkTrigger}
            service={service}
            isSelecting={isSelecting}
            hasColumns={hasColumns}
          />
        }
        actions={
          isSelecting || entries.length === 0 ? (
            // Keeps the amounts aligned.
            menu && <View className="size-8" />
          ) : (
            <ActionsMenu place="row" actions={entries} testID="treatment-row-menu" />
          )
        }
        {...(isSelecting
          ? { isChecked: isSelected, isActive: isSelected, onPress: () => onSelectToggle?.(treatment) }
          : {
              href: openHere ? undefined : page,
              onPress: openHere && page ? () => openHere(id) : undefined,
              onActivate: page && onOpen ? () => onOpen(index) : undefined,
            })}
      />
    );
    const triggerBelow = isTriggerBelow && labWorkTrigger;
    if (isSelecting || !(triggerBelow || labWorkList)) return row;
    return (
      <View className={mergeClasses(variant === 'odd' && 'bg-background-50')}>
        {row}
        <View className={mergeClasses('flex-row gap-3 ps-edge pb-2', menu ? 'pe-16' : 'pe-edge')}>
          {/* As wide as the dot before the name. */}
          <View className="w-2.5" />
          <View className="min-w-0 flex-1 gap-1">
            {triggerBelow && <View className="flex-row">{triggerBelow}</View>}
            {labWorkList}
          </View>
        </View>
      </View>
    );
  },
);

/** What a row tells of its treatment: in columns, or in two lines where there is no room for them. */
function RowContent({
  treatment,
  patientName,
  patientNumber,
  isPatientArchived,
  searchTerm,
  onStatusChange,
  onConvertOverpayment,
  labWorkTrigger,
  service,
  isSelecting,
  hasColumns,
}: ContentProps & { service: string; isSelecting: boolean; hasColumns: boolean }) {
  const { labels, tooth_ids } = treatment;
  const shortDate = useShortDate();
  const date = treatment.starts_at ? shortDate(treatment.starts_at) : undefined;
  const doctor = getFullName({
    first_name: treatment.assigned_organization_member_user_first_name,
    last_name: treatment.assigned_organization_member_user_last_name,
  });

  const highlight = { searchTerm, numberOfLines: 1 };
  const patient = patientName !== undefined && (
    <View className="flex-row items-center gap-2">
      <SearchHighlightedText
        textComponent={SensitiveText}
        text={patientName || 'بدون اسم'}
        className="min-w-0 shrink font-medium"
        {...highlight}
      />
      <NamesakeNumber number={patientNumber} />
      {isPatientArchived && <ArchivedPatientBadge />}
    </View>
  );
  const name = <SearchHighlightedText text={service} className="shrink font-medium" {...highlight} />;
  const isStatusFixed = !onStatusChange || isSelecting;
  const status = (
    // A read-only status lets presses through to the row.
    <View
      pointerEvents={isStatusFixed ? 'none' : 'box-none'}
      // The status text shrinks before the name does.
      className={hasColumns ? undefined : 'min-w-7 shrink-[9999] flex-row'}
    >
      <TreatmentStatusPicker
        status={getTreatmentStatus(treatment)}
        readOnly={isStatusFixed}
        canShrink={!hasColumns}
        onStatusChange={(chosen) => onStatusChange?.(treatment, chosen)}
      />
    </View>
  );
  const teeth = tooth_ids.length > 0 && <TreatmentTeeth toothIdsArray={tooth_ids} />;
  const price = treatment.amount !== null && (
    // In columns, a long price wraps: truncated, the old Syrian pound would read as the new one, which is worth 100
    // times as much.
    <StyledCurrency
      amount={treatment.amount}
      currency={treatment.currency}
      numberOfLines={hasColumns ? undefined : 1}
    />
  );
  const state =
    treatment.remaining_amount === null
      ? undefined
      : getTreatmentPaymentState({ ...treatment, remainingAmount: treatment.remaining_amount });
  const convert = isSelecting || state?.state !== 'overpaid' ? undefined : onConvertOverpayment;
  const PaymentPlace = convert ? AroundControls : Passive;
  const payment = state && (
    <PaymentPlace className="shrink-0">
      <TreatmentPaymentStatusLine
        state={state}
        currency={treatment.currency}
        onConvertOverpayment={convert && (() => convert(treatment))}
      />
    </PaymentPlace>
  );

  return hasColumns ? (
    <AroundControls className="flex-row items-center gap-4">
      {patient && <Passive className="min-w-0 flex-[1.5]">{patient}</Passive>}
      <AroundControls className="min-w-0 flex-[2] flex-row items-center gap-2">
        <Passive className="min-w-0 flex-1">
          <View className="flex-row items-center gap-2">
            {name}
            {labels.map((label) => (
              <LabelChip key={label.id} label={label} className="shrink" />
            ))}
          </View>
          {teeth}
        </Passive>
        {!isSelecting && labWorkTrigger}
      </AroundControls>
      <Passive className="min-w-0 flex-1">
        <SearchHighlightedText
          textComponent={SensitiveText}
          text={doctor}
          className="text-sm text-typography-700"
          {...highlight}
        />
      </Passive>
      {/* Wide enough for half of a long date: a part of its year would read as a day. */}
      <Passive className="min-w-18 flex-1">
        <Text className="text-sm text-typography-700">{date}</Text>
      </Passive>
      <AroundControls className="w-24 items-start">{status}</AroundControls>
      <AroundControls className="w-48 items-end">
        <Passive>{price}</Passive>
        {payment}
      </AroundControls>
    </AroundControls>
  ) : (
    // Two separate lines, so that a long payment state does not shorten the name.
    <AroundControls>
      <AroundControls className="flex-row items-center gap-2">
        <Passive className="min-w-0 shrink">{patient || name}</Passive>
        {status}
        <Passive className="ms-auto">{price}</Passive>
      </AroundControls>
      <AroundControls className="flex-row items-center gap-3">
        <Passive className="min-w-0 flex-1">
          <WholeParts>
            {patient && (
              <SearchHighlightedText
                text={service}
                className="min-w-0 shrink text-typography-700 text-xs"
                {...highlight}
              />
            )}
            {teeth}
            {date}
            {doctor && (
              <SearchHighlightedText
                textComponent={SensitiveText}
                text={doctor}
                className="min-w-0 shrink text-typography-500 text-xs"
                {...highlight}
              />
            )}
          </WholeParts>
        </Passive>
        {payment}
      </AroundControls>
    </AroundControls>
  );
}

/** A view that lets presses through to the row. */
const Passive = (props: ViewProps) => <View pointerEvents="none" {...props} />;
/** A view that lets presses through to the row, except on the controls inside it. */
const AroundControls = (props: ViewProps) => <View pointerEvents="box-none" {...props} />;
