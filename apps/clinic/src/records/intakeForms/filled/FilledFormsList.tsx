import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import type { RowOf } from '#/library/data/LiveQuery';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useShortDate } from '#/library/locale/useShortDate';
import { mergeClasses } from '#/utils/mergeClasses';
import { createBuildFilledFormsQuery } from './createBuildFilledFormsQuery';
import { NAMELESS_FORM } from './namelessForm';
import { useShownFormId } from './useShownFormId';

/** Two forms stand side by side where there is room, but never three. */
const CELL = 'min-w-[34%] shrink grow basis-80';

type Props = {
  patientId: string;
  organizationId: string;
  /** Shows only the forms of one treatment. */
  treatmentId?: string;
  /** Stands at the end of the heading's row, even if there are no forms. */
  action?: ReactNode;
  /** Draws a line below the forms, for what follows without a heading of its own. */
  hasLine?: boolean;
};

/** The forms that were filled in for a patient. Draws nothing but `action` while there are none. */
export function FilledFormsList({ patientId, organizationId, treatmentId, action, hasLine = false }: Props) {
  const [, show] = useShownFormId();
  const build = createBuildFilledFormsQuery(organizationId, patientId, treatmentId);
  const { data: forms = [] } = useLiveQuery(build, 'patient:filled-forms');
  const hasForms = forms.length > 0;
  return (
    <View className={mergeClasses(hasForms && hasLine && 'border-outline-200 border-b')}>
      <View className="flex-row items-center justify-end gap-3 px-edge">
        {hasForms && (
          <Text role="heading" aria-level={3} className="flex-1 py-1 font-semibold text-sm text-typography-700">
            النماذج المعبّأة
          </Text>
        )}
        {action}
      </View>
      {hasForms && (
        <View className="flex-row flex-wrap pb-1.5">
          {forms.map((form) => (
            <FilledFormRow key={form.id} form={form} onOpen={show} />
          ))}
          {/* Fills the last row, so that a single form there is as wide as the others. */}
          <View className={CELL} />
        </View>
      )}
    </View>
  );
}

type RowProps = { form: RowOf<typeof createBuildFilledFormsQuery>; onOpen: (id: string) => void };

function FilledFormRow({ form: { id, name, status, updated_at }, onOpen }: RowProps) {
  const shortDate = useShortDate();
  const isCompleted = status === 'completed';
  return (
    <Pressable
      role="button"
      onPress={() => onOpen(id)}
      testID={`filled-form-${id}`}
      className={mergeClasses(
        CELL,
        'min-h-14 flex-row items-center gap-3 px-edge py-2 active:bg-background-50 web:focus-visible:-outline-offset-2 web:hover:bg-background-50',
      )}
    >
      <View className="size-10 items-center justify-center rounded-md bg-background-100">
        <Icon as={ClipboardList} className="size-5 text-typography-600" />
      </View>
      <View className="min-w-0 flex-1">
        <Text numberOfLines={2} className="font-medium">
          {name || NAMELESS_FORM}
        </Text>
        <Text className="text-typography-500 text-xs">
          <Text className={mergeClasses('text-xs', isCompleted ? 'text-success-700' : 'text-warning-700')}>
            {isCompleted ? 'مكتمل' : 'قيد التعبئة'}
          </Text>
          {updated_at && ` · ${shortDate(updated_at, { withTime: true })}`}
        </Text>
      </View>
      <Icon as={ChevronLeft} className="size-4 text-typography-500" />
    </Pressable>
  );
}
