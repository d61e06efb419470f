import { Redirect } from 'expo-router';

/** The phone application has no home page: it opens with the patients. */
export const DashboardOrRedirectOnNative = () => <Redirect href="/patients" />;
