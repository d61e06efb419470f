import { Redirect } from 'expo-router';
import type { ReactNode } from 'react';
import { DEV_TOOLS_ALLOWED } from '#/library/flags/devFeatureFlags';
import { DeveloperOptions } from './DeveloperOptions';

/** `children` are test tools of other areas. */
export const DeveloperSettingsRoute = ({ children }: { children: ReactNode }) =>
  DEV_TOOLS_ALLOWED ? <DeveloperOptions>{children}</DeveloperOptions> : <Redirect href="/settings" />;
