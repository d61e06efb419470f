/*
 * Shows the note with the current time only while the device counts as being elsewhere than the
 * clinic, and removes it when that changes.
 */
import { useValue } from '@legendapp/state/react';
import { Text } from '#/components/Text';
import { minute$ } from '#/library/locale/deviceLocale';
import { isClinicElsewhere$ } from '#/library/locale/isClinicElsewhere';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';

/** Says that all times are the clinic's, where the device's clock shows another one. */
export function ClinicTimeNote({ className }: { className?: string }) {
  const isElsewhere = useValue(isClinicElsewhere$);
  return isElsewhere ? <Note className={className} /> : null;
}

/**
 * A component of its own, so that the subscription to `minute$` exists only while the note is
 * visible. Elsewhere, nothing renders again each minute for a text that isn't there.
 */
function Note({ className }: { className?: string }) {
  const { hourMinuteFormatter } = useLocale();
  const now = hourMinuteFormatter.format(useValue(minute$));
  return (
    <Text className={mergeClasses('text-typography-700 text-xs', className)} testID="clinic-time">
      {`الأوقات بتوقيت العيادة، لا بتوقيت جهازك. الساعة في العيادة الآن ${now}.`}
    </Text>
  );
}
