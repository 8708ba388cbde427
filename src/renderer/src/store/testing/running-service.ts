import { startService } from 'service-standin/service';
import { WebSocket } from 'ws';
import { ApiClient } from '@/lib/api/api-client';
import { INITIAL_APP_STATE, setApi, setState } from '../state';

/** Starts the stand-in service and signs a person in. Nothing is loaded yet. */
export async function startSignedIn() {
  const service = await startService({ pace: 0.01 });
  const answer = await fetch(`${service.url}/auth/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email: 'mira@example.com', password: 'bolm-demo-2026' }),
  });
  const { token } = (await answer.json()) as { token: string };
  const createSocket = (url: string) => new WebSocket(url) as unknown as globalThis.WebSocket;
  setApi(new ApiClient(service.url, service.wsUrl, token, { createSocket }));
  // `loading` is still true here, as in the initial state, until a workspace load runs.
  setState({ ...INITIAL_APP_STATE, phase: 'ready' });
  return service;
}
