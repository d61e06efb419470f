export { DashboardLayout as default } from '#/screens/home/DashboardLayout';
