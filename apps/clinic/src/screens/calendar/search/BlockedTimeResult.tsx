/*
 * Draws a blocked time found by the search, in the layout for wider screens. The model derived
 * from the row says whether the time is blocked for the whole clinic or for a member, and the
 * matching line is shown. Unlike an appointment it is never struck through or muted.
 */
import Ban from 'lucide-react-native/icons/ban';
import Building from 'lucide-react-native/icons/building-2';
import { Icon } from '#/components/Icon';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { BLOCKED_BLOCK_COLOR, ORG_WIDE_CLOSURE_LABEL } from '#/records/appointments/block/calendarItem';
import { type ResultProps, ResultShell, resultTestID } from './ResultShell';
import { FactLine, MemberLine, NotesLine, TitleLine, WhenLine } from './resultLines';
import { blockedSearchRowModel } from './searchRowModels';
import { useWhenTexts } from './useWhenTexts';

export function BlockedTimeResult({ row, searchTerm, onPress }: ResultProps) {
  const when = useWhenTexts(row);
  // The reason comes from the model and is shown as notes, and is left out if empty.
  const { title, isOrgWide, memberName, reason, accessibilityLabel } = blockedSearchRowModel(row, when);
  // Blocked times share one fixed colour, so the rail and the icon don't depend on the row, and
  // the rail is always coloured.
  const colors = useGetAccessibleColors()(BLOCKED_BLOCK_COLOR);
  const testID = resultTestID(row);
  return (
    <ResultShell row={row} onPress={onPress} label={accessibilityLabel} railColor={colors.border}>
      <TitleLine
        leading={<Icon as={Ban} color={colors.icon} width={16} height={16} />}
        text={title}
        searchTerm={searchTerm}
        testID={testID}
      />
      <WhenLine {...when} testID={testID} />
      {isOrgWide && (
        <FactLine icon={Building} text={ORG_WIDE_CLOSURE_LABEL} searchTerm={searchTerm} testID={`${testID}-clinic`} />
      )}
      {memberName && (
        <MemberLine userId={row.member_user_id} text={memberName} searchTerm={searchTerm} testID={testID} />
      )}
      {reason && <NotesLine text={reason} searchTerm={searchTerm} testID={testID} />}
    </ResultShell>
  );
}
