import { deviceStorage } from '../storage/persisted';

/** Outlives the application: the system may end it while people are on a provider's page. */
export const providerPageStore = deviceStorage;
