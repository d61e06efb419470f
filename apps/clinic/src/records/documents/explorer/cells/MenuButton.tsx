/*
 * A button that asks the explorer for a document's menu and hands over its own view as the opener.
 */
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import { useRef } from 'react';
import type { View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { useCellActions } from './explorerCells';

/** Opens the menu of one document, beside itself. */
export function MenuButton({ document, className }: { document: ExplorerDocument; className?: string }) {
  const actions = useCellActions();
  // Takes the role that `Cell` fills with a point and a focus function on a right click. Read at
  // the press, when the button is mounted.
  const button = useRef<View>(null);
  return (
    <IconButton
      ref={button}
      icon={Ellipsis}
      label="خيارات"
      look="row"
      aria-haspopup="menu"
      onPress={() => button.current && actions.current.openMenu(document, button.current)}
      testID="document-menu-button"
      className={className}
    />
  );
}
