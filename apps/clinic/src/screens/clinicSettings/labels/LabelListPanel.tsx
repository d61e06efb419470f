/*
 * Renders the labels it is given as chips under a search field, or a matching empty state when
 * there are none. It holds neither the labels nor the search term: both come from props, and
 * changes go back through callbacks. Deleting passes through a confirmation first. Which buttons
 * appear depends on which callbacks are present.
 */
import Plus from 'lucide-react-native/icons/plus';
import Search from 'lucide-react-native/icons/search';
import Tag from 'lucide-react-native/icons/tag';
import { ScrollView, View } from 'react-native';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { FabPlaceholder } from '#/components/floating/FabPlaceholder';
import { LabelChip } from '#/components/LabelChip';
import { NoRows } from '#/components/lists/NoRows';
import { ShortList } from '#/components/lists/ShortList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { SearchField } from '#/components/SearchField';
import { useIsTouch } from '#/components/viewport';
import { UNNAMED_LABEL } from '#/records/patients/labels/labelItems';
import type { LabelList, LabelRow } from './labelsContext';

type Props = {
  /** Undefined while loading. */
  results: readonly LabelRow[] | undefined;
  /**
   * The query's loading state, error and reload function, which the empty state needs to tell a
   * list still on its way from an empty one.
   */
  list: LabelList;
  searchTerm: string;
  onSearchChange: (text: string) => void;
  /**
   * Without it, the empty state just says that there are no labels, and doesn't suggest adding
   * one.
   */
  onLabelCreate?: () => void;
  /**
   * Without this or the next one, the chips get no handler for that action.
   */
  onLabelEdit?: (label: LabelRow) => void;
  onLabelRemove?: (label: LabelRow) => void;
  addButtonLabel: string;
  highlightedLabelId: string | null;
};

/** A searchable list of labels, with buttons to edit and delete them for members who may. */
export function LabelListPanel({
  results,
  list,
  searchTerm,
  onSearchChange,
  onLabelCreate,
  onLabelEdit,
  onLabelRemove,
  addButtonLabel,
  highlightedLabelId,
}: Props) {
  const confirmDestructive = useConfirmDestructiveAction();
  // `onLabelRemove` runs from the dialog's destructive button, not from the chip. `||` also
  // catches an empty name, so an unnamed label is called the same here as on its chip.
  const askToRemove = (label: LabelRow) =>
    confirmDestructive({
      title: 'حذف الوسم',
      message: `هل أنت متأكد من حذف الوسم "${label.label || UNNAMED_LABEL}"؟ سيتم إزالته من جميع العناصر المرتبطة به.`,
      destructiveActionLabel: 'حذف',
      onDestructiveActionPress: () => onLabelRemove?.(label),
    });
  // Undefined results and an empty array both lead to `NoLabels`, which tells them apart by
  // `list`. With 'handled', a tap on a chip's button works while the search field's keyboard is
  // open, instead of being spent on closing it.
  return (
    <View className="flex-1">
      <View className="flex-row px-4 py-3">
        <SearchField value={searchTerm} onChangeText={onSearchChange} testID="labels-search" />
      </View>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerClassName="grow px-4 pb-4">
        {results && results.length > 0 ? (
          <ShortList className="flex-row flex-wrap gap-2">
            {results.map((label) => (
              <LabelChip
                key={label.id}
                testID={`label-${label.id}`}
                label={{ ...label, label: label.label || UNNAMED_LABEL }}
                size="sm"
                searchTerm={searchTerm}
                highlighted={label.id === highlightedLabelId}
                onEdit={onLabelEdit && (() => onLabelEdit(label))}
                onRemove={onLabelRemove && (() => askToRemove(label))}
                removeAccessibilityLabel="حذف"
              />
            ))}
          </ShortList>
        ) : (
          <NoLabels {...{ list, searchTerm, onSearchChange, onLabelCreate, addButtonLabel }} />
        )}
        <FabPlaceholder />
      </ScrollView>
    </View>
  );
}

/**
 * Made once, outside the components, so that renders share the same values.
 */
const labelsIcon = stateIcon(Tag);
const searchIcon = stateIcon(Search);

type NoLabelsProps = Pick<Props, 'list' | 'searchTerm' | 'onSearchChange' | 'onLabelCreate' | 'addButtonLabel'>;

function NoLabels({ list, searchTerm, onSearchChange, onLabelCreate, addButtonLabel }: NoLabelsProps) {
  // On touch screens, the page's button floats above the list.
  const hasButton = !useIsTouch();
  // A search for spaces counts as no search. Otherwise an empty catalogue would be presented as a
  // search without matches.
  const isFiltered = searchTerm.trim() !== '';
  // Clears the term in the parent's state, and serves both the general way to clear filters and
  // the link under the message.
  const clearSearch = () => onSearchChange('');
  return (
    <NoRows
      name="الوسوم"
      icon={isFiltered ? searchIcon : labelsIcon}
      list={list}
      isFiltered={isFiltered}
      onClearFilters={clearSearch}
      nothingFound={{
        title: 'لا نتائج مطابقة',
        subtitle: 'أعد البحث بكلمات مختلفة',
        action: { label: 'إزالة البحث', variant: 'link', onPress: clearSearch },
      }}
    >
      {onLabelCreate ? (
        <NonIdealState
          icon={labelsIcon}
          title="لا توجد وسوم"
          subtitle="أضف وسومًا لتنظيم البيانات"
          action={hasButton ? { label: addButtonLabel, icon: Plus, onPress: onLabelCreate } : undefined}
        />
      ) : (
        <NonIdealState icon={labelsIcon} title="لا وسوم لعرضها بعد" />
      )}
    </NoRows>
  );
}
