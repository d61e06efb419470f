import { Redirect } from 'expo-router';
import { DEV_TOOLS_ALLOWED } from '../../../library/flags/devFeatureFlags';
import { DeveloperOptions } from './DeveloperOptions';

export const DeveloperSettingsRoute = () => (DEV_TOOLS_ALLOWED ? <DeveloperOptions /> : <Redirect href="/settings" />);
