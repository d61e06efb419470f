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
 * A document to be pressed, whatever it looks like. What is pressed lies beneath its content: that must let presses
 * through, but for the controls in it.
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
  /** While documents are being selected, a press does something else. */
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
        // Another role would be another element in browsers, and the keyboard's focus gone.
        role="button"
        accessibilityState={{ selected: isSelected }}
        {...{ 'aria-pressed': isSelected }}
        aria-label={documentDisplayName(name)}
        onPress={(event) => actions.current.press(document, event)}
        // A mouse that rests for a moment still clicks.
        onLongPress={isTouch ? () => actions.current.hold(document) : undefined}
        onFocus={() => actions.current.focus(id)}
        onBlur={() => actions.current.blur(id)}
        className={mergeClasses('absolute inset-0', buttonClassName)}
      />
      <RowNameContext value={documentDisplayName(name)}>{children}</RowNameContext>
    </View>
  );
}
