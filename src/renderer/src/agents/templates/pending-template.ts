import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';
import { readStored, writeStored } from '@/lib/page-storage';
import { getPlatformConfig } from '@/store/state';
import type { AgentTemplate } from './template';
import { fetchAgentTemplate } from './template-service';

export interface TemplateInstallResult {
  id: string;
  name: string;
  /** The modules that the agent needs but can't use yet. */
  missing: { module_name: string; alternatives?: string[] }[];
}

/** The template whose agent is offered to the person. There is only one at a time. */
interface PendingTemplateInstall {
  slug: string;
  template: AgentTemplate | null;
  loading: boolean;
  /** Whether the service has no such template. */
  missing?: boolean;
  failed?: boolean;
  done?: TemplateInstallResult;
}

/** The key in the session storage, which survives a sign-in and a reload. */
const STORAGE_KEY = 'bolm.pendingAgentTemplate';

const stored = readStored(STORAGE_KEY, 'sessionStorage');
let pending: PendingTemplateInstall | null = stored ? { slug: stored, template: null, loading: false } : null;
const listeners = new Listeners('agent template');

function write(next: PendingTemplateInstall | null): void {
  pending = next;
  writeStored(STORAGE_KEY, next && !next.done ? next.slug : null, 'sessionStorage');
  listeners.notify();
}

export const getPendingTemplate = () => pending;
export const usePendingTemplate = () => useSyncExternalStore(listeners.subscribe, getPendingTemplate);

export function requestTemplateInstall(slug: string, template?: AgentTemplate): void {
  write({ slug, template: template?.slug === slug ? template : null, loading: false });
  if (!pending?.template) void reloadPendingTemplate();
}

/** Loads the pending template. Does nothing until the service's address is known; the page then calls it again. */
export async function reloadPendingTemplate(): Promise<void> {
  const apiBase = getPlatformConfig()?.apiBase;
  if (!pending || !apiBase) return;
  const asked: PendingTemplateInstall = { slug: pending.slug, template: null, loading: true };
  write(asked);
  let next: PendingTemplateInstall;
  try {
    const template = await fetchAgentTemplate(apiBase, asked.slug);
    next = { ...asked, template, loading: false, missing: template === null };
  } catch {
    next = { ...asked, loading: false, failed: true };
  }
  if (pending === asked) write(next);
}

/** Stores the added agent, unless another link has replaced the template in the meantime. */
export function markTemplateInstalled(slug: string, done: TemplateInstallResult): void {
  if (pending?.slug === slug) write({ ...pending, done });
}

export const clearPendingTemplate = (): void => write(null);
