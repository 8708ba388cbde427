/*
 * Sends one local file to the service as the raw body of a POST request. The address, the sign-in
 * and the size limit are settled before the file is read, and nothing is sent if one of these
 * steps fails. The request ends early if the agent's work is interrupted or the time runs out.
 */
import { net } from 'electron';
import { interruption } from '../interruption';
import { NOT_SIGNED_IN, Refusal } from '../refusal';
import type { ToolArguments } from '../requests';
import { dependencies } from '../setup';
import { readForUpload } from './files';

/** The service accepts no larger attachments. */
const MAX_BYTES = 20 * 1024 * 1024;
const TIMEOUT_MS = 90_000;

/** Uploads a file to the service, which then tells the agent where to find it. */
export async function uploadFile(
  { path, upload_url: url, max_bytes: max }: ToolArguments,
  approvedReal: string,
) {
  const { host, safeUploadPath } = dependencies();
  const place = safeUploadPath(url);
  if (!place)
    throw new Refusal(
      'Dieses Backend unterstützt das Hochladen noch nicht (keine Upload-Adresse).',
      "The service doesn't take uploads yet.",
    );
  const token = host.getToken();
  if (!token) throw NOT_SIGNED_IN;
  // The request can lower the limit but not raise it above `MAX_BYTES`. A missing, non-numeric or
  // zero value means the full limit.
  const limit = typeof max === 'number' && max ? Math.min(max, MAX_BYTES) : MAX_BYTES;
  const file = await readForUpload(path, approvedReal, limit);

  // Checked after reading the file, so an interruption in the meantime prevents the request.
  // Without a stored signal, only the timeout applies.
  const stopped = interruption.getStore()?.();
  stopped?.throwIfAborted();
  // The 90 seconds start here, so reading the file doesn't use them up.
  const late = AbortSignal.timeout(TIMEOUT_MS);
  const answer = await net.fetch(`${host.apiUrl}${place}?name=${encodeURIComponent(file.name)}`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/octet-stream' },
    body: new Uint8Array(file.bytes),
    // A redirect could send the token and the file to another server.
    redirect: 'error',
    credentials: 'omit',
    signal: stopped ? AbortSignal.any([stopped, late]) : late,
  });
  if (!answer.ok) {
    const why = await refusalOf(answer);
    throw new Refusal(`Hochladen fehlgeschlagen: ${why}`, `The upload failed: ${why}`);
  }
  return { path: file.path, name: file.name, bytes: file.bytes.length };
}

/**
 * Finds the reason in `detail`, which may be a text or an object with a `message`. A body without
 * either, or one that isn't JSON, gives the status, such as "HTTP 413".
 */
async function refusalOf(answer: Response): Promise<string> {
  const body = (await answer.json().catch(() => null)) as { detail?: unknown } | null;
  const detail = body?.detail;
  const text = typeof detail === 'string' ? detail : (detail as { message?: unknown } | undefined)?.message;
  return typeof text === 'string' && text ? text : `HTTP ${answer.status}`;
}
