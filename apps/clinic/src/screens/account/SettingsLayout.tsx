import type { Ability } from '@quorvelane/domain/permissions';
import { Stack, useNavigation } from 'expo-router';
import { createContext, type ReactNode, useContext, useRef } from 'react';
import { HeaderCloseContext } from '#/components/HeaderCloseContext';
import { RawModalLayer } from '#/components/layers/RawModalLayer';
import { TwoPanelLayout } from '#/components/panels/TwoPanelLayout';
import { type TwoPanelConfig, TwoPanelProvider, useTwoPanelLayoutSlots } from '#/components/panels/TwoPanelProvider';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { SettingsPage } from '#/components/SettingsPage';
import { useIsPainted } from '#/components/useIsPainted';
import { useHotkey } from '#/library/hotkeys/useHotkeys';
import { useCan } from '#/library/permissions/useCan';
import { useDevicePosture } from '#/library/posture/devicePosture';
import { SettingsMenu } from './SettingsMenu';
import { settingsPages } from './settingsPages';
import { useSettingsAsModal } from './useSettingsAsModal';

const PANELS: TwoPanelConfig = { sideOnly: { index: '/settings' } };

/** The settings with their menu: in a modal above the clinic on large screens, otherwise full-screen. */
export function SettingsLayout() {
  const navigation = useNavigation();
  // Opened directly by their address, the settings have no page below them to go back to.
  const isModal = useSettingsAsModal() && navigation.canGoBack();
  useHotkey('Escape', navigation.goBack, { enabled: isModal });
  return (
    <RawModalLayer
      title="الإعدادات"
      size="lg"
      isPage={!isModal}
      onClose={navigation.goBack}
      className="h-[85%] max-h-[800px] max-w-[1024px] p-0"
    >
      <HeaderCloseContext value={{ href: '/', canClose: isModal, onClose: navigation.goBack }}>
        <TwoPanelProvider config={PANELS}>
          <Panels />
        </TwoPanelProvider>
      </HeaderCloseContext>
    </RawModalLayer>
  );
}

const IsMenuPaintedContext = createContext(true);

/**
 * The first page beside the menu is drawn when that can be seen. But if it shows a page within it, as that of a lab, the
 * router would meanwhile take that out of the address.
 */
const AfterMenu = ({ isAtOnce, children }: { isAtOnce: boolean; children: ReactNode }) =>
  useContext(IsMenuPaintedContext) || isAtOnce ? children : null;

const pages = (
  <Stack
    screenOptions={{ headerShown: false, animation: 'none' }}
    screenLayout={({ route, navigation, children }) => {
      // It draws nothing, and leads to the first page.
      if (route.name === 'index') return children;
      const { routes }: ReturnType<typeof navigation.getState> = navigation.getState();
      const hasInnerPage = routes.some(({ key, state }) => key === route.key && state);
      const page = settingsPages.find(({ href }) => href === `/settings/${route.name}`);
      return (
        <AfterMenu isAtOnce={hasInnerPage}>
          {page?.ability && !page.hasOwnRefusal ? (
            <Allowed title={page.title} ability={page.ability}>
              {children}
            </Allowed>
          ) : (
            children
          )}
        </AfterMenu>
      );
    }}
  />
);

/** Shows a refusal within the page's frame, so that its back button stays. */
const Allowed = ({ title, ability, children }: { title: string; ability: Ability; children: ReactNode }) =>
  useCan(ability).ok ? (
    children
  ) : (
    <SettingsPage title={title}>
      <ProtectedScreen ability={ability}>{null}</ProtectedScreen>
    </SettingsPage>
  );

function Panels() {
  const isAlone = useTwoPanelLayoutSlots().length === 1;
  const { segments } = useDevicePosture();
  const menuScrolled = useRef(0);
  const isPainted = useIsPainted();
  // On a foldable device, the menu fills one half of the screen.
  const menuWidth = isAlone || segments === 2 ? 'w-full' : 'w-60 min-w-60 max-w-60 border-outline-200 border-e';
  return (
    <IsMenuPaintedContext value={isAlone || isPainted}>
      <TwoPanelLayout
        side={<SettingsMenu scrolled={menuScrolled} />}
        sideClassName={`bg-background-0 ${menuWidth}`}
        main={pages}
        mainClassName="bg-background-0"
      />
    </IsMenuPaintedContext>
  );
}
