import { lazyPart } from '#/components/lazyPart';

const FirstStepsLayout = lazyPart(async () => ({
  default: (await import('#/screens/shell/FirstStepsLayout')).FirstStepsLayout,
}));

export default () => <FirstStepsLayout />;
