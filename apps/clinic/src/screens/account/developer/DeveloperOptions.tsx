/*
 * Shows the developer settings: environment, update channel and source, feature flags, and the
 * values of the current environment. Environment and flags are read from observable state and
 * written back through it, so the page has no state of its own to save. The rows for flags and
 * values are generated from lists, with the tools passed as `children` between them. Two actions
 * close the page: running the background tasks, where the platform has a way to do so, and hiding
 * these options.
 */
import { useValue } from '@legendapp/state/react';
import { useRouter } from 'expo-router';
import Code from 'lucide-react-native/icons/code';
import EyeOff from 'lucide-react-native/icons/eye-off';
import FlaskConical from 'lucide-react-native/icons/flask-conical';
import Play from 'lucide-react-native/icons/play';
import Server from 'lucide-react-native/icons/server';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Field } from '#/components/Field';
import { IconTile } from '#/components/IconTile';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { Select } from '#/components/pickers/Select';
import { RowGroup } from '#/components/RowGroup';
import { SettingsPage } from '#/components/SettingsPage';
import { Switch } from '#/components/Switch';
import { backgroundTasks } from '#/device/backgroundTasks';
import { type AppEnvironment, availableEnvs, env$, setEnvKey } from '#/library/environment/environment';
import {
  type DevFeatureFlag,
  devFeatureFlags$,
  featureFlagKeys,
  isDevToolsEnabled$,
  useDevFeatureFlags,
} from '#/library/flags/devFeatureFlags';
import { createLogger } from '#/library/logging/createLogger';
import { EnvValue } from './EnvValue';
import { UpdateChannelField } from './UpdateChannelField';
import { UpdateSourceField } from './UpdateSourceField';

/**
 * The outcome of a manual run goes only to this log; the page itself shows nothing about it.
 */
const logger = createLogger('Background Tasks');

/**
 * The name is the key, so it is both what `env.name` is compared with to find the selected item
 * and what `setEnvKey` receives.
 */
const environments = Object.values(availableEnvs).map(({ name, origin }) => ({
  key: name,
  textValue: `${name} - ${origin}`,
}));

/**
 * An explicit list, so a value that is added to the environment stays off the page until it is
 * named here. The type rejects names that the environment doesn't have.
 */
const SHOWN_VALUES: readonly (keyof AppEnvironment)[] = [
  'origin',
  'website',
  'appBaseUrl',
  'apiUrl',
  'supabaseUrl',
  'powersyncUrl',
  'postHogHost',
  'captchaEnabled',
  'isResumableUploadSupported',
];

/**
 * The labels of the switches. As a full `Record`, it fails to compile when a flag is added without
 * a label. Which rows appear, and in which order, is decided by `featureFlagKeys`.
 */
const FLAGS: Readonly<Record<DevFeatureFlag, string>> = {
  enable_ai_suggestions_in_intake_forms: 'اقتراحات الذكاء الاصطناعي في استمارات المرضى',
  enable_ai_suggestions_in_treatment_steps: 'اقتراحات الذكاء الاصطناعي في خطوات المعالجة',
  enable_treatment_steps: 'خطوات المعالجة',
  enable_appointments_agenda_view: 'عرض المواعيد كجدول أعمال',
  enable_org_schedule_calendar_editor: 'تعديل دوام العيادة على التقويم',
};

/** Options for developers and testers. They apply only to this device. */
export function DeveloperOptions({ children }: { children: ReactNode }) {
  const router = useRouter();
  const env = useValue(env$);
  // A switch writes all flags back as one object, spreading these and replacing its own. With two
  // flags off, turning on the first stores the first as true and the second still as false;
  // without the spread, the others would be lost.
  const flags = useDevFeatureFlags();
  // Turns the developer tools off and leaves the page. `replace` takes this page out of the
  // history, so going back doesn't return to it.
  const hide = () => {
    isDevToolsEnabled$.set(false);
    router.replace('/settings/about');
  };
  return (
    <SettingsPage
      title="خيارات المطوّرين"
      banner={{ icon: Code, text: 'تسري على هذا الجهاز وحده', accent: 'amber' }}
      className="gap-5 px-4 pb-10"
    >
      <Field label="البيئة" helper="يُعاد تشغيل التطبيق عند اختيار بيئة أخرى.">
        {() => (
          <Select
            label="البيئة"
            testID="environment"
            clearable={false}
            items={environments}
            selectedKey={environments.find(({ key }) => key === env.name)}
            onSelectionChange={(item) => item?.key && setEnvKey(item.key)}
          />
        )}
      </Field>
      <UpdateChannelField />
      <UpdateSourceField />
      <RowGroup title="ميزات قيد التطوير، لا أثر بعدُ لما لم يكتمل منها">
        {featureFlagKeys.map((key) => (
          <ListDetailItem
            key={key}
            media={<IconTile icon={FlaskConical} tone="amber" />}
            main={FLAGS[key]}
            sub={<EnvValue value={key} />}
            actions={
              <Switch
                label={FLAGS[key]}
                isOn={flags[key]}
                onChange={(isOn) => devFeatureFlags$.set({ ...flags, [key]: isOn })}
                testID={key}
              />
            }
          />
        ))}
      </RowGroup>
      {children}
      <RowGroup title="قيم البيئة">
        {SHOWN_VALUES.map((name) => (
          <ListDetailItem
            key={name}
            media={<IconTile icon={Server} tone="amber" />}
            main={name}
            sub={<EnvValue value={env[name]} />}
          />
        ))}
      </RowGroup>
      <View className="flex-row flex-wrap gap-2">
        {backgroundTasks?.runNow && <RunTasksButton runNow={backgroundTasks.runNow} />}
        <Button variant="outline" onPress={hide} testID="hide-developer-options">
          <ButtonIcon as={EyeOff} />
          <ButtonText>إخفاء خيارات المطوّرين</ButtonText>
        </Button>
      </View>
    </SettingsPage>
  );
}

/**
 * Unwraps two optional layers, since both `backgroundTasks` and its `runNow` can be absent. The
 * page checks both before it renders the button, so the button can require the function.
 */
type Runner = NonNullable<NonNullable<typeof backgroundTasks>['runNow']>;

function RunTasksButton({ runNow }: { runNow: Runner }) {
  // The press handler doesn't await this promise, so errors have to be caught here; otherwise a
  // failed run would be an unhandled rejection.
  const run = async () => {
    try {
      const { answer, registeredCount } = await runNow();
      logger.log('Background task worker triggered:', answer);
      logger.log('Number of registered tasks:', registeredCount);
    } catch (error) {
      logger.error('Background task worker could not be triggered:', error);
    }
  };
  return (
    <Button variant="outline" onPress={run}>
      <ButtonIcon as={Play} />
      <ButtonText>تشغيل مهامّ الخلفيّة الآن</ButtonText>
    </Button>
  );
}
