/** Asked anew at each decision. */
export type EngineEnvironment = { online(): boolean; dataSaver(): boolean; lowBattery(): boolean };

export const defaultEnvironment: EngineEnvironment = {
  online: () => true,
  dataSaver: () => false,
  lowBattery: () => false,
};
