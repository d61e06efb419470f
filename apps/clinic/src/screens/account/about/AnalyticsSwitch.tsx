/*
 * Shows whether usage data is collected and lets the user change it. The state is derived from two
 * observables, the user's own refusal and the consent gate, and a change is passed on as an
 * opt-out, the opposite of the switch.
 */
import { useValue } from '@legendapp/state/react';
import ChartColumn from 'lucide-react-native/icons/chart-column';
import { IconTile } from '#/components/IconTile';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { Switch } from '#/components/Switch';
import { analyticsOptOut$, setAnalyticsOptOut } from '#/library/analytics/analyticsChoice';
import { consentGate$ } from '#/library/analytics/consent';

/**
 * Also the accessible label of the switch.
 */
const TITLE = 'بيانات الاستخدام';

export function AnalyticsSwitch() {
  // On unless refused: also while it isn't known yet whether consent is required.
  const isOn = useValue(() => !analyticsOptOut$.get() && consentGate$.get() !== 'blocked');
  return (
    <ListDetailItem
      media={<IconTile icon={ChartColumn} />}
      main={TITLE}
      sub="نجمع بيانات عن طريقة استخدام التطبيق لنفهمها ونحسّن التطبيق."
      actions={
        <Switch label={TITLE} isOn={isOn} onChange={(isNowOn) => setAnalyticsOptOut(!isNowOn)} testID="analytics" />
      }
    />
  );
}
