export { GetStarted as default } from '#/screens/onboarding/wizard/GetStarted';
