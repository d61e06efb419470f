/*
 * Creates the logger that carries the name AppointmentRecordForm.
 */
import { createLogger } from '#/library/logging/createLogger';

export const logger = createLogger('AppointmentRecordForm');
