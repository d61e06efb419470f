import { Redirect } from 'expo-router';

/** The phone application has no home page: it opens with the first part of the clinic that the member may see. */
export const DashboardOrRedirectOnNative = () => <Redirect href="/" />;
