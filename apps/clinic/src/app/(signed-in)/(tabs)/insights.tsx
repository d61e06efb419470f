export { ProtectedInsights as default } from '#/screens/insights/ProtectedInsights';
