/*
 * Lists the lab work of one treatment while it is expanded, with a line for each row and a button
 * to add more. The rows come from the parent, and presses on a line or on the button go back to
 * it; only a change of status is handled here, through `useChangeLabWorkStatus`. Whether a line
 * can be edited and whether work can be added are decided separately, so a member may have one
 * without the other.
 */
import Plus from 'lucide-react-native/icons/plus';
import { Pressable, View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useIsAtLeast } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useCanAll } from '#/library/permissions/useCan';
import { labWorkAbilities } from '../treatments/treatmentAbilities';
import { LabWorkStatusPicker } from './LabWorkStatusPicker';
import type { LabWorkRow } from './labWorkQueries';
import { useChangeLabWorkStatus } from './useChangeLabWorkStatus';

export const ADD_LAB_WORK_LABEL = 'إضافة عمل مخبري';

type Props = {
  treatmentId: string;
  /** Whether the member is the treatment's doctor. */
  isOwnTreatment: boolean;
  /**
   * Governs both the press on a line and its status picker: without it, `LabWorkLine` gets no
   * `onPress` and turns read-only.
   */
  canEditTreatment: boolean;
  isExpanded: boolean;
  onEdit: (row: LabWorkRow) => void;
  onAdd: () => void;
  rows: readonly LabWorkRow[];
};

/** The lab work of a treatment, listed below the treatment itself. */
export function TreatmentLabWorkList({
  treatmentId,
  isOwnTreatment,
  canEditTreatment,
  isExpanded,
  onEdit,
  onAdd,
  rows,
}: Props) {
  // Hooks come before the early return for a collapsed list, since React needs the same hooks in
  // the same order on each render.
  const canAdd = useCanAll(labWorkAbilities(isOwnTreatment).add).ok;
  // An empty list means "no lab work" only once the first sync is done. Until then rows may still
  // arrive, so the text for an empty list is held back.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  if (!isExpanded) return null;
  return (
    <View testID={`lab-work-${treatmentId}`} className="gap-1">
      {rows.length === 0 && isSynced && (
        <Text className="py-1 text-sm text-typography-500">لا أعمال مخبرية على هذه المعالجة</Text>
      )}
      {rows.map((row) => (
        <LabWorkLine key={row.id} row={row} onPress={canEditTreatment ? () => onEdit(row) : undefined} />
      ))}
      {canAdd && (
        <Button variant="link" size="sm" className="self-start px-0" onPress={onAdd} testID="add-lab-work">
          <ButtonIcon as={Plus} />
          <ButtonText>{ADD_LAB_WORK_LABEL}</ButtonText>
        </Button>
      )}
    </View>
  );
}

/** Without `onPress`, the line is read-only. */
function LabWorkLine({ row, onPress }: { row: LabWorkRow; onPress?: () => void }) {
  // Picks between the two layouts at the end: columns on wide screens, two stacked rows on
  // narrower ones. The name, lab, status and cost are built once and placed in either.
  const hasColumns = useIsAtLeast('xl');
  const changeStatus = useChangeLabWorkStatus();
  const name = (
    <SensitiveText numberOfLines={1} className="font-medium text-sm">
      {row.name}
    </SensitiveText>
  );
  const lab = (
    <SensitiveText numberOfLines={1} className="text-typography-500 text-xs">
      {row.lab_name}
    </SensitiveText>
  );
  // Compares with null rather than testing for truth, so a cost of 0 is still shown. For a null
  // cost this is `false`, which renders nothing, while the cost column of the wide layout keeps
  // its width and the lines stay aligned.
  const cost = row.cost_amount !== null && (
    <StyledCurrency amount={row.cost_amount} currency={row.cost_currency} size="sm" />
  );
  const status = (
    <LabWorkStatusPicker
      status={row.status}
      readOnly={!onPress}
      onStatusChange={(chosen) => changeStatus(row.id, chosen)}
    />
  );
  // The pressable area is an absolute sibling that comes first and so lies beneath the content,
  // instead of wrapping it; this keeps the status picker from being nested in another button. Text
  // sits in views with `pointerEvents="none"`, which let presses fall through to that area. The
  // views around the picker use `box-none`: they ignore presses themselves but let the picker
  // receive them. A new element in the line needs one or the other, or it will block the press
  // that opens the item.
  return (
    <View testID={`lab-work-item-${row.id}`}>
      {onPress && (
        <Pressable
          role="button"
          aria-label={row.name ?? undefined}
          onPress={onPress}
          className="absolute -inset-x-2 inset-y-0 rounded-md active:bg-background-200 web:hover:bg-background-100"
        />
      )}
      {hasColumns ? (
        <View pointerEvents="box-none" className="min-h-9 flex-row items-center gap-4">
          <View pointerEvents="none" className="min-w-0 flex-[2]">
            {name}
          </View>
          <View pointerEvents="none" className="min-w-0 flex-1">
            {lab}
          </View>
          <View pointerEvents="none" className="flex-1" />
          <View pointerEvents="box-none" className="w-44 items-start">
            {status}
          </View>
          <View pointerEvents="none" className="w-28 items-end">
            {cost}
          </View>
        </View>
      ) : (
        <View pointerEvents="box-none" className="py-1">
          <View pointerEvents="none" className="flex-row items-center justify-between gap-3">
            <View className="min-w-0 shrink">{name}</View>
            {cost}
          </View>
          <View pointerEvents="box-none" className="flex-row items-center justify-between gap-3">
            <View pointerEvents="none" className="min-w-0 shrink">
              {lab}
            </View>
            {status}
          </View>
        </View>
      )}
    </View>
  );
}
