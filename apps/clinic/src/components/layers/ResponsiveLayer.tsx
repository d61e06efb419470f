import X from 'lucide-react-native/icons/x';
import { type ComponentType, Fragment, type ReactNode, type Ref, useRef, useState } from 'react';
import { ScrollView, type ScrollViewProps, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { mergeClasses } from '#/utils/mergeClasses';
import { IconButton } from '../IconButton';
import { RefusedEachTime } from '../permissions/refusedOnce';
import { SensitiveText } from '../sensitive/SensitiveText';
import { Text } from '../Text';
import { useIsMobile, useIsTouch } from '../viewport';
import { InitialFocusContext } from './initialFocus';
import { LeaveLayerContext } from './leaveLayer';
import { Modal } from './Modal';
import type { FocusRef } from './Modal.types';
import { popups } from './popups';
import type { Anchor, AnchorRef, Placement } from './popups.types';
import { SheetHandle } from './SheetHandle';
import { type OpenState, useOpenState } from './useOpenState';

type LayerPresentation = 'bottom-sheet' | 'modal' | 'popover';
type LayerSize = 'xs' | 'sm' | 'md' | 'lg' | 'xl';
export type TriggerProps = {
  ref: Ref<never>;
  onPress: () => void;
  'aria-haspopup': 'dialog' | 'menu';
  'aria-expanded': boolean;
};

const widths: Record<LayerSize, string> = {
  xs: 'max-w-[360px]',
  sm: 'max-w-[420px]',
  md: 'max-w-[480px]',
  lg: 'max-w-[600px]',
  xl: 'max-w-[860px]',
};

/** How layers are shown at the current size of the window. */
export const useResponsiveLayer = (): readonly [LayerPresentation] => [useIsMobile() ? 'bottom-sheet' : 'modal'];

const usePresentation = (isAnchored: boolean, isBottomAnchorAllowed: boolean): LayerPresentation => {
  const [usual] = useResponsiveLayer();
  const isTouch = useIsTouch();
  if (usual === 'bottom-sheet') return isBottomAnchorAllowed ? usual : 'modal';
  return isAnchored && !isTouch && popups ? 'popover' : usual;
};

export type ResponsiveLayerProps<WrapperProps extends object = object> = OpenState & {
  title: string;
  /** The record that the layer is about, if neither the title nor a field names it. */
  about?: string;
  /** Draws what opens the layer; it may draw nothing. */
  trigger?: (props: TriggerProps, state: { isOpen: boolean }) => ReactNode;
  /** Called before `onClose` if the close button was pressed. */
  onExplicitClose?: () => void;
  /** Called before the user closes the layer in any way; false keeps it open. */
  canClose?: () => boolean | Promise<boolean>;
  initialFocusRef?: FocusRef;
  finalFocusRef?: FocusRef;
  size?: LayerSize;
  /** Opens beside its trigger if there is a mouse and enough room. */
  isAnchored?: boolean;
  placement?: Placement;
  /** False while a pointer that leaves an anchored layer must be able to close it. */
  isModal?: boolean;
  /** False where the content scrolls by itself. */
  useScrollView?: boolean;
  /** The minimum height on phones, as a share of the window's. */
  nativeMinHeightShare?: number;
  isBottomAnchorAllowed?: boolean;
  /** Covers the page completely, so that somebody who is handed the device can't read it. */
  isFullScreen?: boolean;
  className?: string;
  testID?: string;
  /** Wraps body and footer, as a form does. */
  wrapper?: ComponentType<WrapperProps & { children: ReactNode }>;
  wrapperProps?: WrapperProps;
  footer?: ReactNode;
  children?: ReactNode;
};

/** A sheet on phones; a dialog, or a panel beside its trigger, on wide windows. */
export function ResponsiveLayer<WrapperProps extends object>({
  title,
  about,
  trigger,
  onExplicitClose,
  canClose,
  initialFocusRef: givenFocusRef,
  finalFocusRef,
  size = 'md',
  isAnchored = false,
  placement = 'bottom',
  isModal,
  useScrollView: hasScrollView = true,
  nativeMinHeightShare,
  isBottomAnchorAllowed = true,
  isFullScreen = false,
  className,
  testID,
  wrapper,
  wrapperProps,
  footer,
  children,
  ...openState
}: ResponsiveLayerProps<WrapperProps>) {
  const { isOpen, open, close } = useOpenState(openState);
  const usual = usePresentation(isAnchored, isBottomAnchorAllowed);
  const presentation = isFullScreen ? 'full-screen' : usual;
  const { height } = useWindowDimensions();
  const contentFocusRef = useRef<{ focus: () => void }>(null);
  const initialFocusRef = givenFocusRef ?? contentFocusRef;
  const triggerRef = useRef<Anchor & { focus: () => void }>(null);
  const Wrapper = (wrapper ?? Fragment) as ComponentType<{ children: ReactNode }>;

  const isAsking = useRef(false);
  const leave = async (onLeft?: () => void) => {
    // Without this, two quick presses would ask twice, the second time about a closed layer.
    if (isAsking.current) return;
    isAsking.current = true;
    const answer = canClose?.() ?? true;
    // Synchronous if nothing is asked: callers that close a menu and then open a layer rely on that order.
    const isLeaving = answer === true || (await answer);
    isAsking.current = false;
    if (!isLeaving) return;
    onLeft?.();
    close();
  };

  const leaveExplicitly = () => void leave(onExplicitClose);
  const [isScrolled, setIsScrolled] = useState(false);
  const titleRow = <LayerTitle title={title} about={about} isScrolled={isScrolled} onClose={leaveExplicitly} />;
  const column = isFullScreen ? 'mx-auto w-full max-w-[760px]' : undefined;
  const content = (
    <RefusedEachTime>
      <LeaveLayerContext value={leaveExplicitly}>
        <InitialFocusContext value={contentFocusRef}>
          {presentation === 'bottom-sheet' ? (
            <SheetHandle>{titleRow}</SheetHandle>
          ) : (
            <View className={column}>{titleRow}</View>
          )}
          <Wrapper {...wrapperProps}>
            {hasScrollView ? (
              <ResponsiveLayerScrollView
                className={isFullScreen ? 'grow' : undefined}
                contentContainerClassName={mergeClasses('p-4 pt-1', column)}
                scrollEventThrottle={50}
                onScroll={({ nativeEvent }) => setIsScrolled(nativeEvent.contentOffset.y > 0)}
              >
                {children}
              </ResponsiveLayerScrollView>
            ) : (
              <View className="min-h-0 shrink grow">{children}</View>
            )}
            {footer && (
              <View className={mergeClasses('shrink-0', column)}>
                <LayerFooter>{footer}</LayerFooter>
              </View>
            )}
          </Wrapper>
          {presentation === 'bottom-sheet' && <SafeBottom />}
        </InitialFocusContext>
      </LeaveLayerContext>
    </RefusedEachTime>
  );

  const spokenTitle = about ? `${title}: ${about}` : title;
  const shared = { isOpen, onClose: () => void leave(), title: spokenTitle, testID, initialFocusRef, finalFocusRef };
  const { Panel } = popups ?? {};
  return (
    <>
      {trigger?.(
        { ref: triggerRef as Ref<never>, onPress: open, 'aria-haspopup': 'dialog', 'aria-expanded': isOpen },
        { isOpen },
      )}
      {presentation === 'popover' && Panel ? (
        <Panel
          {...shared}
          anchorRef={triggerRef as AnchorRef}
          placement={placement}
          isModal={isModal}
          className={mergeClasses('w-screen', widths[size], className)}
        >
          {content}
        </Panel>
      ) : isFullScreen ? (
        <Modal {...shared} placement="full">
          <FullScreen>{content}</FullScreen>
        </Modal>
      ) : (
        <Modal
          {...shared}
          placement={presentation === 'bottom-sheet' ? 'bottom' : 'center'}
          className={mergeClasses(presentation === 'modal' && widths[size], className)}
        >
          {presentation === 'bottom-sheet' && nativeMinHeightShare ? (
            <View style={{ minHeight: height * nativeMinHeightShare }} className="shrink">
              {content}
            </View>
          ) : (
            content
          )}
        </Modal>
      )}
    </>
  );
}

type TitleProps = {
  title: string;
  about?: string;
  /** The body has scrolled beneath the title. */
  isScrolled?: boolean;
  onClose: () => void;
};

/** The title of a layer, with its close button. */
export const LayerTitle = ({ title, about, isScrolled, onClose }: TitleProps) => (
  <View className={mergeClasses('shrink-0 border-transparent border-b ps-4 pe-2', isScrolled && 'border-outline-200')}>
    <View className="min-h-12 flex-row items-center">
      <Text role="heading" className="min-w-0 flex-1 py-2 font-semibold text-lg">
        {title}
      </Text>
      <IconButton icon={X} label="إغلاق" testID="layer-close-button" onPress={onClose} />
    </View>
    {about ? <SensitiveText className="-mt-2 pe-2 pb-2 text-sm text-typography-600">{about}</SensitiveText> : null}
  </View>
);

/** For layers in which only a part of the body scrolls. */
export const ResponsiveLayerScrollView = ({ className, ...props }: ScrollViewProps) => (
  <ScrollView keyboardShouldPersistTaps="handled" className={mergeClasses('shrink grow-0', className)} {...props} />
);

/** A footer that stays visible below the scrolling body. */
export const LayerFooter = ({ children }: { children: ReactNode }) => (
  <View className="shrink-0 flex-row items-center gap-2 border-outline-200 border-t px-4 py-3">{children}</View>
);

function FullScreen({ children }: { children: ReactNode }) {
  const { top, bottom } = useSafeAreaInsets();
  return (
    <View
      className="flex-1 bg-background-0 web:mb-[var(--keyboard,0px)]"
      style={{ paddingTop: top, paddingBottom: bottom }}
    >
      {children}
    </View>
  );
}

const SafeBottom = () => <View style={{ height: useSafeAreaInsets().bottom }} />;
