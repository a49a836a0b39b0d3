import { createState } from '../lib/state';
import {
  DEFAULT_DOWNLOAD_URL,
  decodeStoredPolicy,
  encodeStoredPolicy,
  mustUpdate,
  parseUpdatePolicy,
  type UpdatePolicy,
} from './updatePolicy';

const STORED_WAIT_MS = 400;
const CHECK_EVERY_MS = 300_000;
const STORE_KEY = 'murn.update.policy';

export type GateState = { ready: boolean; blocked: boolean; downloadUrl: string };

type Setup = {
  platform: string;
  /** Null when this is no numbered build: then the gate stands aside. */
  installed: number | null;
  storage: {
    get: (key: string) => Promise<string | null>;
    set: (key: string, text: string) => Promise<void>;
  };
  /** The server's policy reply; fails when there is none to be had. */
  fetchPolicy: () => Promise<unknown>;
  isActive: () => boolean;
  onActive: (listener: (active: boolean) => void) => () => void;
};

export function createUpdateGate({
  platform,
  installed,
  storage,
  fetchPolicy,
  isActive,
  onActive,
}: Setup) {
  const state = createState<GateState>({
    ready: installed === null,
    blocked: false,
    downloadUrl: DEFAULT_DOWNLOAD_URL,
  });

  function start(): () => void {
    if (installed === null) return () => undefined;
    let alive = true;
    let checking = false;
    let answered = false;

    function publish(next: Partial<GateState>) {
      if (alive) state.set({ ...next, ready: true });
    }
    const decide = (policy: UpdatePolicy | null) =>
      publish({
        blocked: mustUpdate(installed, policy),
        downloadUrl: policy?.downloadUrl ?? DEFAULT_DOWNLOAD_URL,
      });

    async function check(): Promise<void> {
      if (checking) return;
      checking = true;
      try {
        const policy = parseUpdatePolicy(await fetchPolicy(), platform);
        answered = true;
        decide(policy);
        storage.set(STORE_KEY, encodeStoredPolicy(platform, policy)).catch(() => undefined);
      } catch {
        publish({});
      } finally {
        checking = false;
      }
    }

    const patience = setTimeout(() => publish({}), STORED_WAIT_MS);
    storage
      .get(STORE_KEY)
      .then(
        (text) => {
          if (!answered) decide(decodeStoredPolicy(text, platform));
        },
        () => publish({}),
      )
      .finally(() => clearTimeout(patience));
    void check();
    const removeActive = onActive((active) => {
      if (active) void check();
    });
    const timer = setInterval(() => {
      if (isActive()) void check();
    }, CHECK_EVERY_MS);

    return () => {
      alive = false;
      clearTimeout(patience);
      clearInterval(timer);
      removeActive();
    };
  }

  return { get: state.get, subscribe: state.subscribe, start };
}
