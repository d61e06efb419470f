export { CalendarConsentReturn as default } from '#/screens/calendar/externalCalendars/google/CalendarConsentReturn';
