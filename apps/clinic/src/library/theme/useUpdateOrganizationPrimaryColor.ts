import { useUpdatePreferences } from '../user/useUpdatePreferences';

/** Gives the open clinic another colour, on all devices of all its members; null for the application's own. */
export const useUpdateOrganizationPrimaryColor = () =>
  useUpdatePreferences((primary_hex_color: string | null) => ({ primary_hex_color }));
