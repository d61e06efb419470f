/*
 * Shows the chosen teeth as numbered chips in a box that looks like an input and serves as the
 * trigger of the teeth selection. `TeethSelectField` holds the form value and passes the teeth and
 * the open state to `TeethBox`. The chips are rendered inside a `Suspense` boundary, so if they
 * have to wait for data, the box and its icon stay in place.
 */
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import { Suspense } from 'react';
import { Pressable, View } from 'react-native';
import { Icon } from '../../../components/Icon';
import { inputLook } from '../../../components/inputLook';
import type { TriggerProps } from '../../../components/layers/ResponsiveLayer';
import { Text } from '../../../components/Text';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { withLocalDigits } from '../../../library/locale/withLocalDigits';
import { mergeClasses } from '../../../utils/mergeClasses';
import { TeethSelectField } from '../../teeth/chart/TeethSelectField';
import { type ToothId, toothNumberBySystem } from '../../teeth/toothIds';
import { useToothNumberingSystem } from '../../teeth/useToothNumberingSystem';

/**
 * Shared by the field and the pressable box, so that both carry the same name.
 */
const LABEL = 'الأسنان';

/** The teeth of the treatment in the form, as numbers; a press opens the chart. */
export const TreatmentTeethField = ({ readOnly }: { readOnly: boolean }) => (
  <TeethSelectField
    name="involved_teeth"
    label={LABEL}
    readOnly={readOnly}
    renderTrigger={(trigger, { isOpen, teeth }) => <TeethBox trigger={trigger} isOpen={isOpen} teeth={teeth} />}
  />
);

type Teeth = { teeth: readonly ToothId[] };

/**
 * The trigger's props are spread first, so the role, label, test id and classes set here win over
 * its own. The height is automatic with a minimum, so that the box grows when the chips wrap.
 */
const TeethBox = ({ trigger, isOpen, teeth }: Teeth & { trigger: TriggerProps; isOpen: boolean }) => (
  <Pressable
    {...trigger}
    role="button"
    aria-label={LABEL}
    testID="treatment-teeth"
    className={mergeClasses(
      inputLook({ isFocused: isOpen }),
      'h-auto min-h-11 flex-row items-center justify-between gap-2 py-1',
    )}
  >
    {teeth.length > 0 ? (
      <Suspense fallback={<View />}>
        <ToothChips teeth={teeth} />
      </Suspense>
    ) : (
      <Text className="text-typography-500">اختر الأسنان</Text>
    )}
    <Icon as={ChevronLeft} className="size-5 text-typography-600" />
  </Pressable>
);

/**
 * A component of its own, so that its hooks run below the `Suspense` boundary, and only if at
 * least one tooth is chosen.
 */
function ToothChips({ teeth }: Teeth) {
  // Picks the table of the numbering system in use, which is then looked up by tooth id.
  const numbers = toothNumberBySystem[useToothNumberingSystem()];
  const { numberFormatter } = useLocale();
  return (
    <View className="shrink flex-row flex-wrap gap-1.5">
      {teeth.map((tooth) => (
        <View key={tooth} className="h-7 min-w-8 items-center justify-center rounded-sm bg-primary-100 px-2">
          <Text className="font-num text-sm text-primary-800">{withLocalDigits(numbers[tooth], numberFormatter)}</Text>
        </View>
      ))}
    </View>
  );
}
