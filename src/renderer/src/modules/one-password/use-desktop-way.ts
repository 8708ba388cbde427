import type { AccountVault, OnePasswordState } from '@shared/bolm-bridge';
import { useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import { getApi, getBridge, getState } from '@/store/state';
import { useAttempt } from '@/ui/use-attempt';
import { defaultVaultIds, onePasswordErrorCode } from './rules';
import type { OnePasswordSetupProps } from './setup-props';

const ONLINE_TRIES = 20;
const ONLINE_PAUSE_MS = 400;

type Link = NonNullable<ReturnType<typeof getBridge>>['onePassword'];

/** Waits a few seconds until this computer is connected to the service, which gets passwords over that connection. */
async function whenOnline(link: Link): Promise<OnePasswordState> {
  let state = await link.get();
  for (let tries = 1; tries < ONLINE_TRIES && !state.online; tries++) {
    await new Promise((done) => setTimeout(done, ONLINE_PAUSE_MS));
    state = await link.get();
  }
  return state;
}

/** Connects 1Password through its app on this computer. */
export function useDesktopWay(
  { m, guard, onModule }: OnePasswordSetupProps,
  state: OnePasswordState | undefined,
) {
  const [typed, setAccount] = useState<string | null>(null);
  const account = typed ?? state?.account ?? '';
  /** The account that 1Password has confirmed, with its vaults. The field may contain another name by now. */
  const [confirmed, setConfirmed] = useState<{ account: string; vaults: AccountVault[] } | null>(null);
  const [chosen, setChosen] = useState<string[]>([]);
  const [code, setCode] = useState<string | null>(null);
  const connecting = useAttempt(onePasswordErrorCode);
  const saving = useAttempt();

  const connect = () =>
    connecting.attempt(async () => {
      setCode(null);
      setConfirmed(null);
      const name = account.trim();
      const answer = await getBridge()!.onePassword.connect(name);
      if (!answer.ok) return setCode(answer.code);
      setConfirmed({ account: name, vaults: answer.vaults });
      setChosen(defaultVaultIds(answer.vaults, m.local?.vaults ?? state?.vaults));
    });

  const save = () =>
    saving.attempt(async () => {
      setCode(null);
      const api = getApi()!;
      const link = getBridge()!.onePassword;
      const { contextOrgId } = getState();
      const vaults = confirmed!.vaults
        .filter(({ id }) => chosen.includes(id))
        .map(({ id, title }) => ({ id, title }));
      const act = async (hash?: string) => {
        // Ends another account's connection. The page has warned the person about this.
        if (state?.otherUser) await link.disconnect();
        await link.save({ account: confirmed!.account, vaults }).catch((failure) => {
          throw toApiError(failure);
        });
        try {
          const { linkId, deviceName } = await whenOnline(link);
          // The vaults were chosen for the agents of one organisation, so they must not be connected in another one.
          const { contextOrgId: here, switchingTo } = getState();
          if (getApi() !== api || here !== contextOrgId || switchingTo !== null) throw new Error('moved');
          const connection = {
            way: 'desktop' as const,
            device_id: linkId,
            device_name: deviceName,
            account: confirmed!.account,
            vaults,
          };
          const saved = await api.saveModuleConfig(m.module_name, {}, hash, connection);
          onModule(saved.module, saved.check);
        } catch (failure) {
          // Without consent, or if the service doesn't know the connection, this computer must not stay connected.
          await link.disconnect().catch(() => {});
          throw failure;
        }
      };
      try {
        await guard(act);
      } catch (failure) {
        const reason = onePasswordErrorCode(failure);
        if (reason === 'failed') throw failure;
        setCode(reason);
      }
    });

  return {
    account,
    setAccount,
    vaults: confirmed?.vaults ?? null,
    chosen,
    choose: (id: string, on: boolean) =>
      setChosen((before) => (on ? [...before, id] : before.filter((each) => each !== id))),
    code: code ?? (connecting.error || null),
    error: saving.error,
    connecting: connecting.busy,
    saving: saving.busy,
    connect,
    save,
  };
}

export type DesktopWay = ReturnType<typeof useDesktopWay>;
