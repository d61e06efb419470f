import { Redirect } from 'expo-router';
import { useTwoPanelLayoutSlots } from '#/components/panels/TwoPanelProvider';
import { useSettingsPages } from './useSettingsPages';

/** The index route of the settings. On wide screens, it redirects to the first page, which opens beside the menu. */
export function Settings() {
  const hasRoom = useTwoPanelLayoutSlots().length > 1;
  const [first] = useSettingsPages();
  // `Redirect` acts only while this route is focused.
  return hasRoom && first ? <Redirect href={first.firstHref ?? first.href} /> : null;
}
