/*
 * Shows a step as a draggable row with its name and duration, or as an editor in the same place
 * when the parent says it is open. The step itself belongs to the parent: each edit sends up a
 * whole new step through `onChange`, so closing the editor has nothing left to commit. The one
 * thing kept locally is the text of the duration box while it is being typed.
 */
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import Pencil from 'lucide-react-native/icons/pencil';
import Trash from 'lucide-react-native/icons/trash-2';
import { useState } from 'react';
import { View } from 'react-native';
import { SubmitOnEnter } from '#/components/forms/SubmitOnEnter';
import { IconButton } from '#/components/IconButton';
import { LabelledTextBox } from '#/components/LabelledTextBox';
import { DraggableWithHandle } from '#/components/moving/DraggableWithHandle';
import { selectOnFocus } from '#/components/selectOnFocus';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { TreatmentStep } from '#/records/services/steps/treatmentStep';
import { EditedRowEnd } from '#/screens/clinicSettings/EditedRowEnd';
import { formatMinutes, readMinutes } from './stepDuration';

/**
 * Also labels the drag handle of a step whose name is empty.
 */
const UNNAMED = 'خطوة غير مُسمّاة';
const DURATION = 'مدّة الموعد الافتراضية (دقيقة)';
/** 9,999 minutes are almost a week. */
const MOST_DIGITS = 4;

type Props = {
  step: TreatmentStep;
  isOpen: boolean;
  onOpen: () => void;
  onClose: () => void;
  /**
   * Receives the complete step, not just the changed field.
   */
  onChange: (step: TreatmentStep) => void;
  onDelete: () => void;
};

/** One step, or its editor while it is open. */
export function StepRow({ isOpen, onOpen, onClose, onChange, onDelete, step }: Props) {
  const locale = useLocale();
  const { id, name, default_duration_minutes: minutes } = step;
  // `SubmitOnEnter` makes Enter close this editor, where it would otherwise submit the surrounding
  // form. Both branches pass the same `id` to the draggable, so a step keeps its identity when it
  // opens or closes.
  if (isOpen) {
    return (
      <DraggableWithHandle
        id={id}
        label={name || UNNAMED}
        handleClassName="-mt-2 h-11"
        className="-mx-4 items-start bg-background-50 px-4 py-3"
      >
        <SubmitOnEnter onSubmit={onClose}>
          <StepEditor step={step} onChange={onChange} onDelete={onDelete} onClose={onClose} />
        </SubmitOnEnter>
      </DraggableWithHandle>
    );
  }
  // A duration of null leaves out the time altogether, while 90 is shown as an hour and 30
  // minutes. The pencil is mirrored in right-to-left layouts.
  return (
    <DraggableWithHandle id={id} label={name || UNNAMED} className="min-h-11">
      <View className="me-2 min-w-0 flex-1 flex-row items-center gap-2" testID={`step-${id}`}>
        {name ? (
          <Text numberOfLines={1} className="shrink font-medium">
            {name}
          </Text>
        ) : (
          <Text className="shrink text-typography-500 italic">{UNNAMED}</Text>
        )}
        {minutes ? (
          <Text className="shrink-0 text-typography-500 text-xs">{formatMinutes(locale, minutes)}</Text>
        ) : null}
      </View>
      <View className="flex-row gap-2">
        <View className="rtl:-scale-x-100">
          <IconButton icon={Pencil} look="row" label="تعديل" onPress={onOpen} testID={`edit-step-${id}`} />
        </View>
        <IconButton
          icon={Trash}
          look="row"
          label="حذف"
          iconClassName="text-error-600"
          onPress={onDelete}
          testID={`delete-step-${id}`}
        />
      </View>
    </DraggableWithHandle>
  );
}

/**
 * Spreads the current `step` into every change, so that its id, its order and the fields not being
 * edited are carried along.
 */
function StepEditor({ step, onChange, onDelete, onClose }: Omit<Props, 'isOpen' | 'onOpen'>) {
  const { name, description, default_duration_minutes: minutes } = step;
  // Formats the stored number whenever the box has no typed text of its own, as before the first
  // keystroke and after blur.
  const { numberFormatter } = useLocale();
  // The text as it was typed, which is formatted only on blur.
  const [typedMinutes, setTypedMinutes] = useState<string>();
  return (
    <View className="min-w-0 flex-1 gap-3" testID="step-editor">
      <LabelledTextBox
        label="الاسم"
        isValidatable={false}
        placeholder="اسم الخطوة"
        autoFocus
        value={name}
        maxLength={MAX_TEXT_LENGTH}
        onChangeText={(text) => onChange({ ...step, name: text })}
        testID="step-name"
      />
      <View className="gap-3 sm:flex-row sm:gap-2">
        <View className="sm:flex-1">
          <LabelledTextBox
            label="الوصف"
            isValidatable={false}
            placeholder="وصف الخطوة"
            value={description ?? ''}
            maxLength={MAX_TEXT_LENGTH}
            onChangeText={(text) => onChange({ ...step, description: text })}
            testID="step-description"
          />
        </View>
        <View className="sm:w-48">
          <LabelledTextBox
            label={DURATION}
            isValidatable={false}
            placeholder={DURATION}
            inputMode="numeric"
            {...selectOnFocus()}
            maxLength={MOST_DIGITS}
            value={typedMinutes ?? (minutes ? numberFormatter.format(minutes) : '')}
            onChangeText={(text) => {
              // Without this copy the box would show the stored value at each keystroke: a typed 0
              // is stored as null and would vanish at once. With it, the 0 stays visible until
              // blur and then gives way to an empty box.
              setTypedMinutes(text);
              // Yields a whole number from 1 up, or null. An emptied box parses to NaN, which
              // fails the `> 0` test and so clears the duration.
              onChange({ ...step, default_duration_minutes: readMinutes(text) });
            }}
            onBlur={() => setTypedMinutes(undefined)}
            testID="step-minutes"
          />
        </View>
      </View>
      <EditedRowEnd what="step" onDelete={onDelete} onClose={onClose} />
    </View>
  );
}
