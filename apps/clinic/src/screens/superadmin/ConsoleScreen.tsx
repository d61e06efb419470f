import { useValue } from '@legendapp/state/react';
import WifiOff from 'lucide-react-native/icons/wifi-off';
import type { ComponentType } from 'react';
import { View } from 'react-native';
import { lazyFunctions } from '#/components/lazyPart';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { Spinner } from '#/components/Spinner';
import { isTrulyOffline$ } from '#/library/session/offline';

const useConsole = lazyFunctions(() => import('./console'), { isForFew: true });
const offline = stateIcon(WifiOff);

/** Shown while the console loads. It isn't cached for use without a network, since it would have nothing to show. */
function OnItsWay() {
  const isOffline = useValue(isTrulyOffline$);
  return (
    <View className="flex-1 items-center justify-center bg-background-0 p-6">
      {isOffline ? (
        <NonIdealState icon={offline} title="لا يوجد اتصال" subtitle="تُفتح إدارة المنصّة عند عودة الاتصال." />
      ) : (
        <Spinner size="large" />
      )}
    </View>
  );
}

/** A page of the operators' console, for its route: `<ConsoleScreen name="SuperadminStart" />`. */
export function ConsoleScreen({ name }: { name: keyof typeof import('./console') }) {
  const Screen = useConsole()?.[name] as ComponentType | undefined;
  return Screen ? <Screen /> : <OnItsWay />;
}
