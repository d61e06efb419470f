import type { Services } from '../services.ts';
import { seedDemoClinic } from './demoClinic.ts';

/**
 * The demonstration clinic after five years of growth, to measure on: about 100,000 treatments, 150,000 appointments
 * and 200,000 payments, a price list of 1,000 services, and one patient with 200 treatments. Its members get their
 * password when the server starts.
 */
export const seedLargeClinic = (services: Services): Promise<void> => seedDemoClinic(services, { size: 'large' });
