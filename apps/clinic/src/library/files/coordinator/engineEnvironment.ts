/** The state of the device, which is read whenever a transfer could start. */
export type EngineEnvironment = { online(): boolean; dataSaver(): boolean; lowBattery(): boolean };

export const defaultEnvironment: EngineEnvironment = {
  online: () => true,
  dataSaver: () => false,
  lowBattery: () => false,
};
