/** "inactive" is the moment in between, as while a call comes in. */
export type AppStateName = 'active' | 'inactive' | 'background';

export type AppState = {
  current(): AppStateName;
  /** Calls the listener at every change; returns the remover. */
  subscribe(listener: (state: AppStateName) => void): () => void;
  /** Loads all modules anew, as at a cold start. */
  restart(): Promise<void>;
};
