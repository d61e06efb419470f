/** The page of "/setup": sets up the clinics that somebody opened or joined. */
export function OnboardingSetup() {
  return null;
}
