import { Slot, useLocalSearchParams, useRouter } from 'expo-router';
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import { View } from 'react-native';
import type { IconComponent } from '../../components/Icon';
import { NonIdealState, stateIcon } from '../../components/NonIdealState';
import { ProtectedScreen } from '../../components/permissions/ProtectedScreen';
import { ScreenHeader } from '../../components/ScreenHeader';
import { comingText } from './comingText';
import { type Tab, tabs } from './tabBar/tabs';

/** Stands in a tab whose screens don't exist yet. */
export function ComingScreen({ name }: { name: Tab['name'] }) {
  const tab = tabs.find((candidate) => candidate.name === name);
  return tab ? (
    <ProtectedScreen ability={tab.abilities}>
      <Coming title={tab.label} icon={tab.icon} onBack={null} />
    </ProtectedScreen>
  ) : null;
}

/** Stands in the place of a treatment's own pages. */
export function ComingTreatmentScreen() {
  const router = useRouter();
  const { patientId } = useLocalSearchParams<{ patientId: string }>();
  return (
    <ProtectedScreen ability={{ on: 'treatments', action: 'read_any' }}>
      <Coming title="المعالجة" icon={ClipboardList} onBack={() => router.dismissTo(`/patients/${patientId}`)} />
      <Slot />
    </ProtectedScreen>
  );
}

const Coming = ({ title, icon, onBack }: { title: string; icon: IconComponent; onBack?: null | (() => void) }) => (
  <View className="flex-1 bg-background-0">
    <ScreenHeader title={title} onBack={onBack} />
    <View className="flex-1 justify-center px-6">
      <NonIdealState icon={stateIcon(icon)} {...comingText} />
    </View>
  </View>
);
