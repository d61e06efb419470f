import { InlineRenameInput } from '../../../../components/files/InlineRenameInput';
import { Text } from '../../../../components/Text';
import { documentDisplayName, splitDocumentName } from '../../../../library/files/documentNames';
import { mergeClasses } from '../../../../utils/mergeClasses';
import { type CellProps, useCellActions } from './explorerCells';

type Props = Pick<CellProps, 'document' | 'isRenaming'> & { variant: 'grid' | 'list'; className?: string };

/** What a document is called, or the field in which that is changed. */
export function CellName({ document, isRenaming, variant, className }: Props) {
  const actions = useCellActions();
  if (isRenaming) {
    const { stem, extension } = splitDocumentName(document.name);
    return (
      <InlineRenameInput
        initialStem={stem}
        extension={extension}
        variant={variant}
        onCommit={(name) => actions.current.rename(document, name)}
        onCancel={() => actions.current.stopRenaming()}
        testID="document-rename"
      />
    );
  }
  return (
    <Text numberOfLines={variant === 'grid' ? 2 : 1} className={mergeClasses('pointer-events-none', className)}>
      {documentDisplayName(document.name)}
    </Text>
  );
}
