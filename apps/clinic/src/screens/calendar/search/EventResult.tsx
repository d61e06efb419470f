/*
 * Renders one calendar event found by the search. The row and its formatted times go through the
 * row model, which gives the title, the owner's name and the accessibility label, and these fill
 * the lines inside the shared pressable frame.
 */
import { GoogleCalendarLogo } from '#/components/icons/GoogleCalendarLogo';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { type ResultProps, ResultShell, resultTestID } from './ResultShell';
import { MemberLine, TitleLine, WhenLine } from './resultLines';
import { eventSearchRowModel } from './searchRowModels';
import { useWhenTexts } from './useWhenTexts';

export function EventResult({ row, searchTerm, onPress }: ResultProps) {
  const when = useWhenTexts(row);
  const { title, ownerName, accessibilityLabel } = eventSearchRowModel(row, when);
  // The hook returns a function, called here with the calendar's color, which is null when no
  // calendar was joined to the event.
  const { border } = useGetAccessibleColors()(row.calendar_color);
  const testID = resultTestID(row);
  return (
    <ResultShell row={row} onPress={onPress} label={accessibilityLabel} railColor={border}>
      <TitleLine
        leading={<GoogleCalendarLogo width={14} height={14} />}
        text={title}
        searchTerm={searchTerm}
        testID={testID}
      />
      <WhenLine {...when} testID={testID} />
      {ownerName && <MemberLine userId={row.member_user_id} text={ownerName} searchTerm={searchTerm} testID={testID} />}
    </ResultShell>
  );
}
