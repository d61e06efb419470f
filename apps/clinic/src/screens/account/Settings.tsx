import { Redirect } from 'expo-router';
import { useTwoPanelLayoutSlots } from '#/components/panels/TwoPanelProvider';
import { useSettingsPages } from './useSettingsPages';

/** Beneath every page of the settings. Where the menu doesn't stand alone, the first page opens beside it. */
export function Settings() {
  const hasRoom = useTwoPanelLayoutSlots().length > 1;
  const [first] = useSettingsPages();
  // It leads on only while it is in front.
  return hasRoom && first ? <Redirect href={first.firstHref ?? first.href} /> : null;
}
