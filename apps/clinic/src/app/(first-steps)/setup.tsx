export { OnboardingSetup as default } from '#/screens/onboarding/setup/OnboardingSetup';
