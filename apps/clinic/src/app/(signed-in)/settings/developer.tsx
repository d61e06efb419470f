/*
 * Passes the widget section as a child to `DeveloperSettingsRoute`, which thereby decides where it
 * appears.
 */
import { DeveloperSettingsRoute } from '#/screens/account/developer/DeveloperSettingsRoute';
import { WidgetSpikeSection } from '#/screens/homeWidget/WidgetSpikeSection';

export default () => (
  <DeveloperSettingsRoute>
    <WidgetSpikeSection />
  </DeveloperSettingsRoute>
);
