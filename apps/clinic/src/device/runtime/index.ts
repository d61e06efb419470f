import Constants from 'expo-constants';

/** The version of the Expo SDK that this build runs on. */
export const sdkVersion = Constants.expoConfig?.sdkVersion;
