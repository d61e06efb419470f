/*
 * One row of the template list: pressing the row edits the template, and the button at its end
 * archives it. Both handlers are optional, and a row that gets neither is only there to read.
 */
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import { Button, ButtonText } from '#/components/Button';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { Icon } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import type { TemplateRow } from '#/records/intakeForms/templates/createBuildTemplatesQuery';

type Props = {
  template: TemplateRow;
  searchTerm: string;
  variant: 'odd' | 'even';
  isHighlighted: boolean;
  /**
   * Handed to the row itself, so there is no separate edit button.
   */
  onEdit?: () => void;
  /**
   * Without it there is no archive button. The row asks nothing before calling it; the
   * confirmation is up to the caller.
   */
  onRemove?: () => void;
};

/**
 * A missing name is shown as empty text, because the highlighted text needs a string.
 */
export const TemplateListItem = ({ template, searchTerm, variant, isHighlighted, onEdit, onRemove }: Props) => (
  <ListDetailItem
    testID={`template-${template.id}`}
    variant={variant}
    isActive={isHighlighted}
    media={<Icon as={ClipboardList} className="size-5 text-typography-600" />}
    main={<SearchHighlightedText text={template.name ?? ''} searchTerm={searchTerm} className="font-medium" />}
    name={template.name ?? undefined}
    wrapMainWithText={false}
    onPress={onEdit}
    actions={
      onRemove && (
        <Button
          variant="link"
          action="negative"
          size="xs"
          onPress={onRemove}
          testID={`archive-template-${template.id}`}
        >
          <ButtonText>أرشفة</ButtonText>
        </Button>
      )
    }
  />
);
