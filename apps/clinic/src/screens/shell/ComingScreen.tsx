/*
 * Draws a placeholder page with the tab's own label and icon, behind the same abilities that the
 * tab itself requires.
 */
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '../../components/NonIdealState';
import { ProtectedScreen } from '../../components/permissions/ProtectedScreen';
import { ScreenHeader } from '../../components/ScreenHeader';
import { comingText } from './comingText';
import { type Tab, tabs } from './tabBar/tabs';

/** Stands in a tab whose screens don't exist yet. */
export function ComingScreen({ name }: { name: Tab['name'] }) {
  // The name is looked up in the shared tab list, so the header follows that list. An unknown name
  // renders nothing.
  const tab = tabs.find((candidate) => candidate.name === name);
  if (!tab) return null;
  return (
    <ProtectedScreen ability={tab.abilities}>
      <View className="flex-1 bg-background-0">
        <ScreenHeader title={tab.label} onBack={null} />
        <View className="flex-1 justify-center px-6">
          <NonIdealState icon={stateIcon(tab.icon)} {...comingText} />
        </View>
      </View>
    </ProtectedScreen>
  );
}
