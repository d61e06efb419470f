export { DashboardOrRedirectOnNative as default } from '#/screens/home/DashboardOrRedirectOnNative';
