/*
 * Shows a clinic's tasks with search, filters, sorting, export and a form, either as a screen or
 * as a panel. The outer component owns the filters and passes them down; the inner one reduces
 * them to those that make sense for the clinic's members, and sorting, query, export and toolbar
 * work with the result. The rows that come back decide between the list and the empty states.
 * Adding and editing share one form layer, told apart by the task that is being edited.
 */
import ListTodo from 'lucide-react-native/icons/list-todo';
import Plus from 'lucide-react-native/icons/plus';
import { Suspense, useCallback, useMemo, useState } from 'react';
import { View } from 'react-native';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { BottomSheetFab } from '#/components/floating/MultipleFab';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { FilterWords } from '#/components/lists/FilterWords';
import { InitialSyncIndicator } from '#/components/lists/InitialSyncIndicator';
import { ListToolbar } from '#/components/lists/ListToolbar';
import { NoRows } from '#/components/lists/NoRows';
import { SortMenu } from '#/components/lists/SortMenu';
import { useSearchField } from '#/components/lists/useSearchField';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { ScreenHeader } from '#/components/ScreenHeader';
import { Text } from '#/components/Text';
import { useIsAtLeast, useIsTouch } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useIsCompletelyEmpty } from '#/library/lists/paging/useIsCompletelyEmpty';
import { useListSearchTracking } from '#/library/lists/usage/useListSearchTracking';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { useOrganizationMembers } from '#/library/user/useOrganizationMembers';
import { TasksFilterMemory } from '#/records/tasks/filters/TasksFilterMemory';
import { isAssigneeFilterEmpty } from '#/records/tasks/filters/taskAssignees';
import { EMPTY_TASK_FILTERS, type TaskListFilters } from '#/records/tasks/filters/taskListFilters';
import { TASK_SORT_LABELS } from '#/records/tasks/list/taskSorts';
import { tasksExportConfig } from '#/records/tasks/list/tasksExportConfig';
import { useTaskListSort } from '#/records/tasks/list/useTaskListSort';
import type { TaskFormRow } from '#/records/tasks/taskMetaToRow';
import { TASKS_ADD_ANY_ABILITY } from '#/records/tasks/tasksPermissions';
import { OnlyOwnNote } from '#/records/team/OnlyOwnNote';
import { sayCount } from '#/utils/sayCount';
import { meaningfulTaskFilters } from './meaningfulTaskFilters';
import { TaskFilters } from './TaskFilters';
import { TaskRows } from './TaskRows';
import { TasksExportButton } from './TasksExportButton';
import { useAllTasks } from './useAllTasks';
import { TASKS_LIST, useTaskListFilters } from './useTaskListFilters';

// Loaded when it is first opened: most people only look at the list.
const TaskFormLayer = lazyPart(async () => ({
  default: (await import('#/records/tasks/form/TaskFormLayer')).TaskFormLayer,
}));

/**
 * By plural category. The Arabic forms for one and two already contain the number.
 */
const TASK_WORDS = { one: 'مهمّة واحدة', two: 'مهمّتان', few: 'مهامّ', many: 'مهمّة', other: 'مهمّة' };
const NEW_TASK_LABEL = 'مهمة جديدة';
/**
 * Made once here, so that renders pass on the same icon instead of a new one.
 */
const taskIcon = stateIcon(ListTodo);

type Props = {
  /** In the panel beside the calendar, which has a title of its own. */
  embedded?: boolean;
};

/** The clinic's tasks: searched, filtered, ticked off, added and edited. */
export function AllTasksContent({ embedded = false }: Props) {
  const { organizationId } = useOrganization();
  // Outside of the boundary below, which remounts the list for another clinic: the filters reset themselves.
  const [filters, setFilters] = useTaskListFilters();
  // The key makes React start `Tasks` afresh when the clinic changes: the search text, the edited
  // task and an open form of the former clinic don't carry over.
  return (
    <>
      <TasksFilterMemory organizationId={organizationId} />
      <ThemedSuspenseAndErrorBoundary key={organizationId} variant={embedded ? 'compact' : undefined}>
        <Tasks asked={filters} setFilters={setFilters} embedded={embedded} />
      </ThemedSuspenseAndErrorBoundary>
    </>
  );
}

type TasksProps = {
  /** The filters in the address. They may name members that the clinic doesn't have. */
  asked: TaskListFilters;
  setFilters: (filters: TaskListFilters) => void;
  embedded: boolean;
};

function Tasks({ asked, setFilters, embedded }: TasksProps) {
  const isTouch = useIsTouch();
  const isWide = useIsAtLeast('xl');
  const { numberFormatter } = useLocale();
  const members = useOrganizationMembers();
  // `asked` stays as it is in the address; the code below reads `filters`. The memo keeps the same
  // object until `asked` or `members` change, so that hooks depending on it needn't run again for
  // each letter typed in the search.
  const filters = useMemo(() => meaningfulTaskFilters(asked, members), [asked, members]);
  const [searchText, setSearchText] = useState('');
  // `setSelection` and `autoSort` are taken out because the rest is spread onto `SortMenu`, which
  // gets the setter under another name.
  const { setSelection, autoSort: _, ...sorting } = useTaskListSort(filters);
  const { items: rows, ...list } = useAllTasks({ filters, searchText });
  // Until the first sync is complete, an empty list doesn't mean that there are no tasks.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  // Search text counts too: with it alone, an empty list means that nothing matches, not that the
  // clinic has no tasks.
  const isFiltered = searchText !== '' || !isAssigneeFilterEmpty(filters) || Boolean(filters.status || filters.due);
  // Refreshing and the first sync count as loading, so that zero rows in the meantime aren't taken
  // for an empty clinic, which would disable the search and hide the filters.
  const isCompletelyEmpty = useIsCompletelyEmpty({
    isLoading: list.isLoading || list.isRefreshing || !isSynced,
    rowCount: rows.length,
    hasActiveFilters: isFiltered,
  });
  const { trackResultOpened } = useListSearchTracking(TASKS_LIST, searchText);
  const search = useSearchField();

  // The empty state takes a plain action instead of a `ProtectedButton`, so the permission has to
  // be checked here.
  const { ok: canAdd } = useCan(TASKS_ADD_ANY_ABILITY);
  const form = useLazyLayer();
  // Null makes the form add a task; a row makes it edit that one. It stays set after the form
  // closes, so `add` has to reset it.
  const [edited, setEdited] = useState<TaskFormRow | null>(null);
  // Taken out of `form`, so that the callbacks depend on this function alone and not on an object
  // that may be new with every render.
  const { open } = form;
  const add = useCallback(() => {
    setEdited(null);
    open();
  }, [open]);
  const edit = useCallback(
    (task: TaskFormRow, index: number) => {
      // `index` is the row's place in the list, which tells the search tracking which result was
      // chosen.
      trackResultOpened(index);
      setEdited(task);
      open();
    },
    [open, trackResultOpened],
  );

  // Clears the filters that could hide the new task. It is open, and mostly the viewer's: these two filters may stay.
  const showAdded = () => {
    setSearchText('');
    const { mine, status } = filters;
    // With `mine` on, a status other than open and a due date chosen, `mine` stays, the status
    // becomes null and the due date is reset. Spreading the empty filters first means that a
    // filter added to them later is cleared as well.
    setFilters({ ...EMPTY_TASK_FILTERS, mine, status: status === 'open' ? status : null });
  };

  // The add button exists in three forms with one test ID, and their conditions exclude each
  // other: this one in the header without touch, an icon in the toolbar of the panel, and a
  // floating one on touch screens. The floating one is left out of an unfiltered empty list, where
  // the empty state has an action of its own.
  const addWithWords = !isTouch && !embedded && (
    <ProtectedButton ability={TASKS_ADD_ANY_ABILITY} size="sm" onPress={add} testID="add-task-button">
      <ButtonIcon as={Plus} />
      <ButtonText>{NEW_TASK_LABEL}</ButtonText>
    </ProtectedButton>
  );
  // One element for two places: the header on wide screens, the toolbar on others. The panel has
  // no header, and so no export on wide screens.
  const exportButton = <TasksExportButton filters={filters} searchText={searchText} isEmpty={rows.length === 0} />;
  return (
    <View className="flex-1 bg-background-0">
      {!embedded && (
        <ScreenHeader
          title="المهام"
          onBack={null}
          headerRight={() => (
            <View className="flex-row items-center gap-2">
              {isWide && exportButton}
              {addWithWords}
            </View>
          )}
        />
      )}
      <ListToolbar
        className={embedded ? 'pt-3' : undefined}
        search={{
          ref: search,
          value: searchText,
          onChangeText: setSearchText,
          label: 'بحث في المهام',
          isDisabled: isCompletelyEmpty,
          testID: 'task-search',
        }}
        pills={!isCompletelyEmpty && <TaskFilters filters={filters} onFiltersChange={setFilters} />}
        options={
          embedded && (
            <ProtectedButton
              ability={TASKS_ADD_ANY_ABILITY}
              size="sm"
              aria-label={NEW_TASK_LABEL}
              onPress={add}
              className="ms-1"
              testID="add-task-button"
            >
              <ButtonIcon as={Plus} />
            </ProtectedButton>
          )
        }
        exportButton={!isWide && exportButton}
        count={
          rows.length > 0 && (
            <Text testID="task-count" className="shrink-0 text-sm text-typography-500">
              {list.filteredCount ? sayCount(list.filteredCount, TASK_WORDS, numberFormatter.format) : ''}
            </Text>
          )
        }
        sortMenu={
          rows.length > 0 && (
            <SortMenu
              {...sorting}
              onSelectionChange={setSelection}
              labels={TASK_SORT_LABELS}
              trackAs={TASKS_LIST}
              testID="task-sort-trigger"
              accessibilityLabel="ترتيب المهام"
              triggerClassName="min-w-0 shrink"
            />
          )
        }
      />
      <OnlyOwnNote work="tasks" />
      <FilterWords
        describers={tasksExportConfig.filterDescribers}
        filters={filters}
        onClear={() => setFilters(EMPTY_TASK_FILTERS)}
      />
      {rows.length > 0 ? (
        <View testID="tasks" className="flex-1">
          <TaskRows
            placeKey={embedded ? 'tasks:panel' : 'tasks'}
            listKey={list.serializedKey}
            rows={rows}
            highlights={list.highlights}
            searchTerm={list.searchTerm}
            onEdit={edit}
            onEndReached={list.fetchNextPage}
          />
        </View>
      ) : (
        <NoRows
          name="المهام"
          icon={taskIcon}
          variant={embedded ? 'compact' : undefined}
          list={list}
          isFiltered={isFiltered}
          onClearFilters={() => {
            // The search text goes too, since `isFiltered` includes it. `FilterWords` above clears
            // only the filters.
            setSearchText('');
            setFilters(EMPTY_TASK_FILTERS);
          }}
          clearTestID="clear-task-filters"
        >
          <NonIdealState
            icon={taskIcon}
            variant={embedded ? 'compact' : undefined}
            title="لا مهام بعد"
            subtitle="اكتب هنا ما يجب إنجازه، ومن يتولّاه، ومتى"
            action={canAdd ? { label: NEW_TASK_LABEL, icon: Plus, onPress: add, testID: 'add-first-task' } : undefined}
          />
        </NoRows>
      )}
      {isTouch && !embedded && (rows.length > 0 || isFiltered) && (
        <ProtectedButton
          as={BottomSheetFab}
          ability={TASKS_ADD_ANY_ABILITY}
          icon={Plus}
          label={NEW_TASK_LABEL}
          placement="bottom left"
          onPress={add}
          testID="add-task-button"
        />
      )}
      {!isSynced && rows.length > 0 && <InitialSyncIndicator name="المهام" />}
      {form.isWanted && (
        <Suspense fallback={null}>
          <TaskFormLayer isOpen={form.isOpen} onClose={form.close} existingTask={edited} onAdded={showAdded} />
        </Suspense>
      )}
    </View>
  );
}
