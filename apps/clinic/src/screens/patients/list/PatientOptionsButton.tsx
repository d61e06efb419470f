/*
 * Draws the button for the options and, beside it, the lazily imported menu. The open state comes
 * from the caller: a press calls open, the menu gets close, and isWanted decides whether the menu
 * is rendered at all. The button's ref is handed to the menu as its anchor.
 */
import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical';
import { Suspense, useRef } from 'react';
import type { View } from 'react-native';
import { Button, ButtonIcon } from '#/components/Button';
import { IconButton } from '#/components/IconButton';
import type { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { useIsTouch } from '#/components/viewport';
import type { PatientOptionsMenuProps } from './PatientOptionsMenu';

const PatientOptionsMenu = lazyPart(() => import('./PatientOptionsMenu'));
const LABEL = 'المزيد من الخيارات';

type Props = Pick<PatientOptionsMenuProps, 'filters' | 'searchTerm'> & {
  /** Given from outside, since another button opens the menu, too. */
  menu: ReturnType<typeof useLazyLayer>;
};

/** Opens the menu with the imports and exports of the list. */
export function PatientOptionsButton({ menu: { isOpen, open, close, isWanted }, ...props }: Props) {
  const isTouch = useIsTouch();
  const button = useRef<View>(null);
  // Spread into both looks of the button, so that the ref, the test id and the state told to
  // screen readers are the same in each.
  const trigger = {
    ref: button,
    'aria-haspopup': 'menu',
    'aria-expanded': isOpen,
    testID: 'patient-options',
    onPress: open,
  } as const;
  // The menu is not mounted by isOpen: its component also holds the hooks and layers of a running
  // import or export, which would be lost with it on closing.
  return (
    <>
      {isTouch ? (
        <IconButton {...trigger} icon={EllipsisVertical} label={LABEL} />
      ) : (
        <Button {...trigger} part="last" size="sm" variant="outline" aria-label={LABEL} className="px-1.5">
          <ButtonIcon as={EllipsisVertical} />
        </Button>
      )}
      {isWanted && (
        <Suspense fallback={null}>
          <PatientOptionsMenu {...props} isOpen={isOpen} onClose={close} buttonRef={button} />
        </Suspense>
      )}
    </>
  );
}
