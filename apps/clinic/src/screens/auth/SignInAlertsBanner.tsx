import { useValue } from '@legendapp/state/react';
import { useQuery } from '@tanstack/react-query';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import Info from 'lucide-react-native/icons/info';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import X from 'lucide-react-native/icons/x';
import { useState } from 'react';
import { View } from 'react-native';
import { Icon, type IconComponent } from '../../components/Icon';
import { IconButton } from '../../components/IconButton';
import { Text } from '../../components/Text';
import { trpc } from '../../library/api/trpc';
import { isTrulyOffline$ } from '../../library/session/offline';
import { mergeClasses } from '../../utils/mergeClasses';

const LOCALE = 'ar_SY';
const FRESH_MS = 60_000;

type Look = { icon: IconComponent; strip: string; text: string };
const info: Look = { icon: Info, strip: 'border-info-200 bg-info-100', text: 'text-info-900' };
const looks: Readonly<Record<string, Look>> = {
  info,
  warn: { icon: TriangleAlert, strip: 'border-warning-200 bg-warning-100', text: 'text-warning-900' },
  error: { icon: CircleAlert, strip: 'border-error-200 bg-error-100', text: 'text-error-900' },
};

/** What the operators have to say before anybody is signed in. */
export function SignInAlertsBanner() {
  const isOffline = useValue(isTrulyOffline$);
  const [dismissed, setDismissed] = useState<readonly string[]>([]);
  const { data = [] } = useQuery({
    queryKey: ['public-alerts', LOCALE],
    queryFn: () => trpc.publicAlerts.list.query({ locale: LOCALE }),
    staleTime: FRESH_MS,
    enabled: !isOffline,
  });
  const visible = data.filter(({ id }) => !dismissed.includes(id));
  if (visible.length === 0) return null;
  return (
    <View>
      {visible.map(({ id, level, message, dismissibility }) => {
        const { icon, strip, text } = looks[level] ?? info;
        return (
          <View
            key={id}
            role="status"
            testID={`signin-alert-${id}`}
            className={mergeClasses('min-h-11 flex-row items-center gap-3 border-b px-4 py-2', strip)}
          >
            <Icon as={icon} className={mergeClasses('size-5', text)} />
            <Text className={mergeClasses('flex-1 text-sm', text)}>{message}</Text>
            {dismissibility === 'dismissable' && (
              <IconButton
                icon={X}
                label="إغلاق التنبيه"
                testID={`signin-alert-dismiss-${id}`}
                onPress={() => setDismissed((all) => [...all, id])}
              />
            )}
          </View>
        );
      })}
    </View>
  );
}
