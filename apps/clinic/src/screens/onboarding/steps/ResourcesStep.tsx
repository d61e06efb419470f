/*
 * Lets the owner set up the first chairs and expense categories, and stores them when the
 * surrounding screen calls `submit`. `ResourcesStep` waits for the clinic's rows, merges them once
 * with the remembered or a new draft, and hands the result to `Resources`. From there each edit
 * goes through `change`, which writes to both the shared `drafts` map and the component's state,
 * so the work outlives the step being closed. `submit` first compares the draft with the current
 * rows, and saves only if they bring nothing new. The cards for chairs and categories keep no
 * lists of their own: they pass whole new lists upwards.
 */
import Receipt from 'lucide-react-native/icons/receipt';
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { type TextInput, View } from 'react-native';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import type { NameAndColor } from '#/components/forms/fieldKit/NameAndColorForm';
import { LabelChip } from '#/components/LabelChip';
import { useProtectedUiCopy } from '#/components/permissions/protectedUiCopy';
import { SettingsCard } from '#/components/SettingsCard';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { skipToken, useLiveQuery, useSystem, useSystemStatus } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import type { ReaderGender } from '#/library/user/gendered';
import { createBuildExpenseCategoriesQuery } from '#/records/money/expenseCategories/createBuildExpenseCategoriesQuery';
import { ExpenseCategoryForm } from '#/records/money/expenseCategories/ExpenseCategoryForm';
import { ChairForm } from '#/records/schedules/chairs/ChairForm';
import { createBuildChairsListQuery } from '#/records/schedules/chairs/createBuildChairsListQuery';
import { DentalChair } from '#/records/schedules/chairs/DentalChair';
import { drawPresetColor } from '#/utils/colorNames';
import { isSameContent } from '#/utils/isSameContent';
import { onboardingCopy } from '../onboardingCopy';
import { AddPill } from './AddPill';
import {
  type ChairEntry,
  draftWith,
  newResourcesDraft,
  type ResourcesDraft,
  type ResourcesDrafts,
  type StoredResources,
  withCategory,
  withNextChair,
} from './resourcesDraft';
import { StepHeading } from './StepHeading';
import { saveOnboardingResources } from './saveOnboardingResources';

const logger = createLogger('ResourcesStep');

type Props = {
  /** The new clinic: nothing is written into another one. */
  organizationId: string;
  /**
   * When false, the card is hidden and the save is told to leave chairs alone, although the draft
   * still contains some. `showExpenseCategories` works the same way.
   */
  showChairs: boolean;
  showExpenseCategories: boolean;
  /**
   * Belongs to the caller and is changed in place, with one draft for each organization id. It has
   * to outlive this step, or changes are lost on going back.
   */
  drafts: ResourcesDrafts;
  /** Null until it is known what the clinic has. */
  handleRef: Ref<{ submit: () => unknown }>;
  /** Called after a successful save. */
  onSaved: () => unknown;
  formatNumber: (value: number) => string;
  gender: ReaderGender;
};

/** What the clinic has already, once all of that is on the device. */
const useStoredResources = (organizationId: string) => {
  // Before the first sync an empty table may only mean that the rows haven't arrived. Both queries
  // are held back until then, so that the step doesn't take an existing clinic for an empty one.
  const { isFirstSyncCompleted } = useSystemStatus();
  const chairsQuery = useMemo(() => createBuildChairsListQuery(organizationId), [organizationId]);
  const categoriesQuery = useMemo(() => createBuildExpenseCategoriesQuery(organizationId), [organizationId]);
  const { data: chairs } = useLiveQuery(isFirstSyncCompleted ? chairsQuery : skipToken, 'onboarding:chairs');
  const { data: categories } = useLiveQuery(
    isFirstSyncCompleted ? categoriesQuery : skipToken,
    'onboarding:categories',
  );
  // Undefined until both queries have answered. Empty lists are truthy, so a clinic without any
  // rows counts as loaded. The memo keeps the same object until one of the lists changes.
  return useMemo(() => chairs && categories && { chairs, categories }, [chairs, categories]);
};

/** The first chairs and expense categories of a clinic. */
export function ResourcesStep(props: Props) {
  const { organizationId, drafts, formatNumber } = props;
  const rows = useStoredResources(organizationId);
  // The draft with which the form opens; undefined means that the spinner is still shown.
  const [begun, setBegun] = useState<ResourcesDraft>();
  useEffect(() => {
    // Only once: rows that arrive later must not change the lists while the user works on them.
    if (begun || !rows) return;
    // A draft from an earlier visit takes precedence over fresh proposals. Either one is merged
    // with the stored rows, since these may have changed while the step was closed.
    const draft = draftWith(drafts.get(organizationId) ?? newResourcesDraft(formatNumber), rows);
    // Kept even before the first edit, so that `change` and a later visit find this draft in the
    // map.
    drafts.set(organizationId, draft);
    setBegun(draft);
  }, [begun, rows, drafts, organizationId, formatNumber]);
  return (
    <View className="gap-4">
      <StepHeading title="تجهيزات العيادة" />
      {begun && rows ? <Resources {...props} begun={begun} rows={rows} /> : <Spinner />}
    </View>
  );
}

/**
 * The loaded step. It is mounted only once there are rows, which is why the handle stays null
 * until then.
 */
function Resources({
  organizationId,
  begun,
  rows,
  showChairs,
  showExpenseCategories,
  drafts,
  handleRef,
  onSaved,
  formatNumber,
  gender,
}: Props & { begun: ResourcesDraft; rows: StoredResources }) {
  const { db } = useSystem();
  // `begun` is only the starting value. Rows that arrive later reach the draft through `submit`,
  // not through rendering.
  const [draft, setDraft] = useState(begun);
  const [error, setError] = useState<string | null>(null);
  const copy = onboardingCopy(gender);
  // The one way to alter the draft. It takes only the parts that change: `change({ chairs })`
  // leaves categories and `stored` as they are. The map is written along with the state, because
  // the next call reads from the map.
  const change = (changes: Partial<ResourcesDraft>) => {
    // `drafts` is the latest: during a save, the user may have changed more than this closure's `draft` knows.
    const next = { ...(drafts.get(organizationId) ?? draft), ...changes };
    drafts.set(organizationId, next);
    setDraft(next);
  };

  // Ends in one of three ways: the draft is refreshed and nothing is stored, the save fails and an
  // error appears, or the save succeeds and `onSaved` is called. Only the last lets the user go
  // on.
  const submit = async () => {
    setError(null);
    const current = draftWith(draft, rows);
    // Another device has changed the clinic's rows meanwhile: the user sees that before anything is stored.
    if (!isSameContent(current, draft)) return change(current);
    try {
      const stored = await saveOnboardingResources(db, {
        organizationId,
        draft,
        savesChairs: showChairs,
        savesCategories: showExpenseCategories,
      });
      // Remembers what the save returned, so that a later one can change or remove those rows
      // instead of adding them again. Only `stored` is passed: passing the saved draft would
      // overwrite edits made during the save.
      change({ stored });
    } catch (failure) {
      logger.error('Failed to save resources', failure);
      setError(copy.resourcesSaveFailed);
      // Skips `onSaved`. The draft is untouched, so the user can simply submit again.
      return;
    }
    onSaved();
  };
  // Has no dependency list on purpose: the handle is renewed with each render, as `submit` closes
  // over `draft` and `rows`. With a fixed list it would go on saving the draft of an earlier
  // render.
  useImperativeHandle(handleRef, () => ({ submit }));

  return (
    <>
      {showChairs && (
        <Chairs chairs={draft.chairs} formatNumber={formatNumber} onChange={(chairs) => change({ chairs })} />
      )}
      {showExpenseCategories && (
        <Categories
          categories={draft.categories}
          hint={copy.expenseCategoriesHint}
          onChange={(categories) => change({ categories })}
        />
      )}
      {error && (
        <Text role="alert" className="text-error-600 text-sm">
          {error}
        </Text>
      )}
    </>
  );
}

const Card = ({ title, hint, children }: { title: string; hint: string; children: ReactNode }) => (
  <SettingsCard>
    <View className="gap-1">
      <Text role="heading" aria-level={2} className="font-semibold text-sm">
        {title}
      </Text>
      <Text className="text-sm text-typography-600">{hint}</Text>
    </View>
    <View className="flex-row flex-wrap items-center gap-2">{children}</View>
  </SettingsCard>
);

type ChairsProps = {
  chairs: ResourcesDraft['chairs'];
  formatNumber: (value: number) => string;
  onChange: (chairs: ResourcesDraft['chairs']) => void;
};

/**
 * Edits the list it is given and reports a new one for each change; nothing is stored here.
 * Without permission to add, the button remains and explains the reasons when pressed.
 */
function Chairs({ chairs, formatNumber, onChange }: ChairsProps) {
  const { ok: canAdd, reasons } = useCan({ on: 'chairs', action: 'add' });
  const { alert } = useProtectedUiCopy();
  // The chair as it was when its form opened, or null while the form is closed. Its id finds the
  // chair again on submit.
  const [edited, setEdited] = useState<ChairEntry | null>(null);
  const nameField = useRef<TextInput>(null);
  const close = () => setEdited(null);

  const submitChairEdit = ({ label, hex_color }: NameAndColor) => {
    if (!edited) return undefined;
    // Trimmed before the comparison, so a name that differs only by spaces at its ends counts as
    // taken.
    const name = (label ?? '').trim();
    // The edited chair is left out, otherwise changing only its colour would be refused because of
    // its own name.
    if (chairs.some((chair) => chair.id !== edited.id && chair.name === name)) {
      // The key names the form's field, under which the message appears. Returning here skips
      // `close`, so the user can correct the name.
      return { label: `يوجد كرسي بنفس الاسم "${name}" بالفعل` };
    }
    // An empty colour falls back to the one that the chair had.
    const changed = { ...edited, name, hex_color: hex_color || edited.hex_color };
    // Replaces the chair in its place, so the order of the chips stays the same.
    onChange(chairs.map((chair) => (chair.id === edited.id ? changed : chair)));
    close();
    return undefined;
  };

  return (
    <Card title="الكراسي" hint="إدارة كراسي العيادة لتسهيل تنظيم وحجز المواعيد">
      {chairs.map((chair) => (
        <LabelChip
          key={chair.id}
          size="sm"
          label={{ label: chair.name, hex_color: chair.hex_color }}
          iconComponent={DentalChair}
          onEdit={() => setEdited(chair)}
          editAccessibilityLabel="تعديل الكرسي"
          onRemove={() => onChange(chairs.filter(({ id }) => id !== chair.id))}
          removeAccessibilityLabel="حذف الكرسي"
          testID={`onboarding-${chair.id}`}
        />
      ))}
      <AddPill
        label="+ إضافة كرسي"
        testID="onboarding-add-chair"
        onPress={() => (canAdd ? onChange(withNextChair(chairs, formatNumber)) : alert(reasons, 'button'))}
      />
      <FormLayer
        title="تعديل الكرسي"
        isOpen={edited !== null}
        onClose={close}
        isBottomAnchorAllowed={false}
        useScrollView={false}
        initialFocusRef={nameField}
        testID="onboarding-chair-form"
        wrapperProps={{
          initialValues: { label: edited?.name, hex_color: edited?.hex_color },
          onSubmit: submitChairEdit,
        }}
      >
        <ChairForm initialFocusRef={nameField} isEditMode />
      </FormLayer>
    </Card>
  );
}

type CategoriesProps = {
  categories: ResourcesDraft['categories'];
  hint: string;
  onChange: (categories: ResourcesDraft['categories']) => void;
};

/**
 * Unlike chairs, categories are not removed from the list: pressing a chip switches `selected`,
 * and an unticked one stays there to be ticked again.
 */
function Categories({ categories, hint, onChange }: CategoriesProps) {
  const { ok: canAdd, reasons } = useCan({ on: 'expense_categories', action: 'add' });
  const { alert } = useProtectedUiCopy();
  /** The colour that the form for a new category proposes; null while the form is closed. */
  const [newColor, setNewColor] = useState<string | null>(null);
  const nameField = useRef<TextInput>(null);
  const close = () => setNewColor(null);

  const submitNewCategory = ({ label, hex_color }: NameAndColor) => {
    // A name that is already in the list is no error here: `withCategory` then leaves one entry,
    // selected.
    onChange(withCategory(categories, { name: (label ?? '').trim(), hex_color }));
    close();
  };

  return (
    <Card title="فئات النفقات" hint={hint}>
      {categories.map(({ id, name, hex_color, selected }) => (
        <LabelChip
          key={id}
          size="sm"
          label={{ label: name, hex_color }}
          iconComponent={Receipt}
          isSelected={selected}
          onToggle={() =>
            onChange(
              categories.map((category) => (category.id === id ? { ...category, selected: !selected } : category)),
            )
          }
          testID={`onboarding-${id}`}
        />
      ))}
      <AddPill
        label="+ إضافة فئة"
        testID="onboarding-add-category"
        onPress={() => (canAdd ? setNewColor(drawPresetColor() ?? null) : alert(reasons, 'button'))}
      />
      <FormLayer
        title="إضافة فئة"
        isOpen={newColor !== null}
        onClose={close}
        isBottomAnchorAllowed={false}
        useScrollView={false}
        initialFocusRef={nameField}
        testID="onboarding-category-form"
        wrapperProps={{ initialValues: { label: '', hex_color: newColor }, onSubmit: submitNewCategory }}
      >
        <ExpenseCategoryForm initialFocusRef={nameField} />
      </FormLayer>
    </Card>
  );
}
