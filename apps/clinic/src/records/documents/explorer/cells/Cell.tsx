import { type ReactNode, useEffect, useRef } from 'react';
import { Pressable, View, type ViewProps } from 'react-native';
import type { ContextTriggerProps } from '#/components/layers/ResponsiveMenu';
import { RowNameContext } from '#/components/rowName';
import { useIsTouch } from '#/components/viewport';
import { documentDisplayName } from '#/library/files/documentNames';
import { mergeClasses } from '#/utils/mergeClasses';
import { type CellProps, useCellActions } from './explorerCells';

type Props = Pick<CellProps, 'document' | 'isSelected'> &
  Pick<ViewProps, 'onPointerEnter' | 'onPointerLeave'> & {
    className?: string;
    buttonClassName?: string;
    children: ReactNode;
  };

/**
 * The cell of a document, for the grid and the list. Its button lies beneath `children`: these must let presses through
 * (`pointerEvents`), except to their own controls.
 */
export function Cell({ document, isSelected, className, buttonClassName, children, ...hovering }: Props) {
  const { id, name } = document;
  const isTouch = useIsTouch();
  const actions = useCellActions();
  const button = useRef<View>(null);
  useEffect(() => {
    if (button.current) return actions.current.register(id, button.current);
  }, [actions, id]);
  const onContextMenu: ContextTriggerProps['onContextMenu'] = (event) => {
    event.preventDefault();
    const { clientX, clientY } = event;
    if (isTouch) return;
    actions.current.openMenu(document, {
      getBoundingClientRect: () => new DOMRect(clientX, clientY, 0, 0),
      focus: () => button.current?.focus(),
    });
  };
  /** Enter opens the document also while documents are being selected, when a press only selects it. */
  const onKeyDownCapture = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.target !== (button.current as unknown)) return;
    event.preventDefault();
    event.stopPropagation();
    actions.current.open(document);
  };
  return (
    <View
      testID={`explorer-item-${id}`}
      className={mergeClasses('web:select-none', className)}
      {...{ onContextMenu, onKeyDownCapture }}
      {...hovering}
    >
      <Pressable
        ref={button}
        // Always a button: for another role, browsers get another element, and the keyboard's focus would be lost.
        role="button"
        accessibilityState={{ selected: isSelected }}
        {...{ 'aria-pressed': isSelected }}
        aria-label={documentDisplayName(name)}
        onPress={(event) => actions.current.press(document, event)}
        // Not for a mouse, with which a slow click is still a click.
        onLongPress={isTouch ? () => actions.current.hold(document) : undefined}
        onFocus={() => actions.current.focus(id)}
        onBlur={() => actions.current.blur(id)}
        className={mergeClasses('absolute inset-0', buttonClassName)}
      />
      <RowNameContext value={documentDisplayName(name)}>{children}</RowNameContext>
    </View>
  );
}
