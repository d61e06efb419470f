/*
 * Draws a document's name as text, or as a text field during renaming. The text lets presses
 * through to the button that `Cell` lays beneath it. The field reports a new name or a
 * cancellation to the explorer through the shared cell actions.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import { InlineRenameInput } from '#/components/files/InlineRenameInput';
import { Text } from '#/components/Text';
import { documentDisplayName, splitDocumentName } from '#/library/files/documentNames';
import { type CellProps, useCellActions } from './explorerCells';

type Props = Pick<CellProps, 'document' | 'isRenaming'> & { variant: 'grid' | 'list'; className?: string };

/** A document's name, or the field in which it is being renamed. */
export const CellName = ({ document, isRenaming, variant, className }: Props) =>
  isRenaming ? (
    <NameField document={document} variant={variant} />
  ) : (
    <View pointerEvents="none">
      <Text numberOfLines={variant === 'grid' ? 2 : 1} className={className}>
        {documentDisplayName(document.name)}
      </Text>
    </View>
  );

function NameField({ document, variant }: Pick<Props, 'document' | 'variant'>) {
  const { id, name } = document;
  const actions = useCellActions();
  const { stem, extension } = splitDocumentName(name);
  // Does nothing on mount. The cleanup runs when the field goes, whether by a commit or a cancel,
  // and reads `current` only then, so it calls the explorer's latest function.
  useEffect(() => () => actions.current.takeFocusBack(id), [actions, id]);
  return (
    <InlineRenameInput
      initialStem={stem}
      extension={extension}
      variant={variant}
      onCommit={(next) => actions.current.rename(document, next)}
      onCancel={() => actions.current.stopRenaming()}
      testID="document-rename"
    />
  );
}
