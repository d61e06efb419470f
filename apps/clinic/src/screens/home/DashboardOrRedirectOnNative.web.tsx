export { HomePage as DashboardOrRedirectOnNative } from './HomePage';
