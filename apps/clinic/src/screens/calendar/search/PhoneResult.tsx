/*
 * Lays out a search row of whichever kind in the same way: `shortResultOf` picks one title, one
 * detail, a color and the muted state. The first line adds the patient's namesake number and
 * archived badge, whose fields are null in rows of tasks, blocked times and events. The second
 * line has the day and time, then the detail if there is one.
 */
import { View } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { DOT } from '#/components/lists/WholeParts';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { useNamelessPatientLabel } from '#/records/appointments/block/useNamelessPatientLabel';
import { ArchivedPatientBadge } from '#/records/patients/ArchivedPatientBadge';
import { NamesakeNumber } from '#/records/patients/namesakes/NamesakeNumber';
import { mergeClasses } from '#/utils/mergeClasses';
import { type ResultProps, ResultShell, resultTestID } from './ResultShell';
import { shortResultOf } from './searchRowModels';
import { useShortWhen, useWhenTexts } from './useWhenTexts';

/** A result in two lines, so that a phone shows many at once. */
export function PhoneResult({ row, searchTerm, onPress }: ResultProps) {
  // Two formats of the time are in use: the texts of `useWhenTexts` go into the model here, while
  // the visible date comes from `useShortWhen` below.
  const { title, detail, label, color, muted } = shortResultOf(row, useWhenTexts(row), useNamelessPatientLabel());
  // `color` may be missing. The frame then gets `undefined` instead of the border computed here,
  // and the rail keeps the color of its class.
  const colors = useGetAccessibleColors()(color);
  const when = useShortWhen(row);
  const testID = resultTestID(row);
  return (
    <ResultShell row={row} onPress={onPress} label={label} railColor={color ? colors.border : undefined} muted={muted}>
      <View className="flex-row items-center gap-2">
        <SearchHighlightedText
          textComponent={SensitiveText}
          text={title}
          searchTerm={searchTerm}
          numberOfLines={1}
          className={mergeClasses('min-w-0 shrink font-medium', muted && 'line-through')}
          testID={`${testID}-title`}
        />
        <NamesakeNumber number={row.patient_number} />
        {row.patient_archived_at && <ArchivedPatientBadge />}
      </View>
      <View className="flex-row">
        <Text className="shrink-0 text-typography-500 text-xs" testID={`${testID}-date`}>
          {when.day}
          {when.time && (
            <>
              {`، `}
              <Text className="font-num text-typography-500 text-xs">{when.time}</Text>
              {when.half}
            </>
          )}
        </Text>
        {detail && (
          <SearchHighlightedText
            textComponent={SensitiveText}
            text={`${DOT}${detail}`}
            searchTerm={searchTerm}
            numberOfLines={1}
            className="shrink text-typography-500 text-xs"
            testID={`${testID}-detail`}
          />
        )}
      </View>
    </ResultShell>
  );
}
