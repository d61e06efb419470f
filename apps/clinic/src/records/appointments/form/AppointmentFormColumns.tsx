import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { useIsAtLeast, useIsMobile, useIsTouch, useViewport } from '#/components/viewport';
import { mergeClasses } from '#/utils/mergeClasses';

/** The form's height as a share of the window's. Fixed, so that a warning that appears moves no edges or buttons. */
const SHEET_HEIGHT = 0.76;
const DIALOG_HEIGHT = 0.6;

type Props = {
  main: ReactNode;
  /** The suggested times; false in a form that only shows an appointment. */
  aside: ReactNode | false;
  notes: ReactNode;
};

/**
 * Stacks the parts of the form; in a wide window, the suggested times stand beside the fields. For a keyboard they come
 * before the first field, wherever they are seen: Tab leads from one field to the next, and from the notes to saving.
 */
export function AppointmentFormColumns({ main, aside, notes }: Props) {
  const isMobile = useIsMobile();
  const isTouch = useIsTouch();
  const { height } = useViewport();
  const hasColumns = useIsAtLeast('lg') || aside === false;
  if (isMobile || !hasColumns) {
    return (
      <ScrollView
        keyboardShouldPersistTaps="handled"
        style={{ height: height * (isMobile ? SHEET_HEIGHT : DIALOG_HEIGHT) }}
        className="min-h-0 shrink grow-0"
        contentContainerClassName="gap-3 p-4 pt-1"
      >
        {!isTouch && aside && <View className="order-last">{aside}</View>}
        {main}
        {isTouch && aside}
        {notes}
      </ScrollView>
    );
  }
  const side = aside !== false && (
    <View className="w-[372px] shrink-0 border-outline-200 border-s">
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerClassName="px-4 py-2">
        {aside}
      </ScrollView>
    </View>
  );
  return (
    <View
      style={aside !== false && { height: height * DIALOG_HEIGHT }}
      className={mergeClasses('min-h-0 shrink border-outline-200 border-t', isTouch ? 'flex-row' : 'flex-row-reverse')}
    >
      {!isTouch && side}
      <View className="min-w-0 flex-1">
        <ScrollView keyboardShouldPersistTaps="handled" contentContainerClassName="gap-4 p-4">
          {main}
          {notes}
        </ScrollView>
      </View>
      {isTouch && side}
    </View>
  );
}
