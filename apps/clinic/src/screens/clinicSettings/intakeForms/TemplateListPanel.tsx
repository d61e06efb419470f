/*
 * Shows the templates it is given, below a search field. It doesn't filter: typed text goes out
 * through `onSearchChange`, and the matching rows come back as `results`. Archiving passes through
 * a confirmation, while editing and adding call their handlers directly. With no rows, the search
 * term decides whether the reader is offered to clear the search or to add a first template.
 */
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import Plus from 'lucide-react-native/icons/plus';
import { ScrollView, View } from 'react-native';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { FabPlaceholder } from '#/components/floating/FabPlaceholder';
import { NoRows } from '#/components/lists/NoRows';
import { ShortList } from '#/components/lists/ShortList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { SearchField } from '#/components/SearchField';
import { useIsTouch } from '#/components/viewport';
import type { TemplateRow } from '#/records/intakeForms/templates/createBuildTemplatesQuery';
import type { IntakeFormsContextValue } from './intakeFormsContext';
import { TemplateListItem } from './TemplateListItem';

const icon = stateIcon(ClipboardList);
const NONE = 'لا توجد نماذج';

type Props = {
  /**
   * Already filtered by `searchTerm`, which is still needed here for the field, the highlighting
   * and the choice of the empty state.
   */
  results: readonly TemplateRow[];
  /**
   * Handed only to `NoRows`, so loading and failure matter here only while there are no rows.
   */
  list: IntakeFormsContextValue['list'];
  searchTerm: string;
  onSearchChange: (text: string) => void;
  /**
   * This handler and the next two are undefined for members who lack the permission, and what
   * would call them is then left out.
   */
  onTemplateCreate?: () => void;
  onTemplateEdit?: (template: TemplateRow) => void;
  onTemplateRemove?: (template: TemplateRow) => void;
  addButtonLabel: string;
  /**
   * Null when no row is to be highlighted.
   */
  highlightedTemplateId: string | null;
};

/** A searchable list of templates, with buttons to edit and archive them for members who may. */
export function TemplateListPanel({
  results,
  list,
  searchTerm,
  onSearchChange,
  onTemplateCreate,
  onTemplateEdit,
  onTemplateRemove,
  addButtonLabel,
  highlightedTemplateId,
}: Props) {
  // On touch screens, the page's button floats above the list.
  const hasButton = !useIsTouch() && onTemplateCreate !== undefined;
  const confirmDestructive = useConfirmDestructiveAction();
  // Only asks; the handler runs when the destructive button is pressed. The message names the
  // template, so a press on the wrong row can be noticed.
  const askToRemove = (template: TemplateRow) =>
    confirmDestructive({
      title: 'أرشفة النموذج',
      message: `هل أنت متأكد من أرشفة "${template.name}"؟ لن يظهر في قائمة النماذج لكن النماذج المعبّأة سابقًا ستبقى محفوظة.`,
      deletesNothing: true,
      destructiveActionLabel: 'أرشفة',
      onDestructiveActionPress: () => onTemplateRemove?.(template),
    });
  // Rows alternate from index 0, so the first is `even` and the second `odd`. Taps are handled
  // while the keyboard is open, so a row can be pressed straight after typing a search. In the
  // empty state the hint to add needs only the permission, but the button also needs a screen
  // without touch: with permission on a touch screen, the hint stands alone.
  return (
    <View className="flex-1">
      <View className="flex-row px-4 py-3">
        <SearchField value={searchTerm} onChangeText={onSearchChange} testID="templates-search" />
      </View>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerClassName="grow">
        <ShortList>
          {results.map((template, index) => (
            <TemplateListItem
              key={template.id}
              template={template}
              searchTerm={searchTerm}
              variant={index % 2 === 1 ? 'odd' : 'even'}
              isHighlighted={template.id === highlightedTemplateId}
              onEdit={onTemplateEdit && (() => onTemplateEdit(template))}
              onRemove={onTemplateRemove && (() => askToRemove(template))}
            />
          ))}
        </ShortList>
        {results.length === 0 && (
          <NoRows
            name="النماذج"
            icon={icon}
            list={list}
            isFiltered={searchTerm !== ''}
            onClearFilters={() => onSearchChange('')}
            nothingFound={{
              title: NONE,
              subtitle: 'لم يتم العثور على نماذج مطابقة',
              action: { label: 'إزالة البحث', variant: 'link', onPress: () => onSearchChange('') },
            }}
          >
            <NonIdealState
              icon={icon}
              title={NONE}
              subtitle={onTemplateCreate && 'أضف نموذجًا جديدًا للبدء'}
              action={hasButton ? { label: addButtonLabel, icon: Plus, onPress: onTemplateCreate } : undefined}
            />
          </NoRows>
        )}
        <FabPlaceholder />
      </ScrollView>
    </View>
  );
}
