/*
 * Bundles what a person can do with a file, along with the checks that decide which actions are
 * offered. Deletion takes two steps: `remove` only marks the file, and the dialog deletes it once
 * the person confirms.
 */
import { useState } from 'react';
import { saveWithToast, showFileError } from '@/attachments/file-actions';
import type { FileItem } from '@/lib/records/files';
import { closeAreaPanel } from '@/store/panels';
import { canRevealAttachment, canShareFile, shareAttachment } from '@/store/sending/attachments';
import { useStore } from '@/store/state';
import { goToMessage } from '@/ui/go-to-message';
import { useKnownAgents } from '@/ui/known-agents';
import { useOrgRole } from '@/ui/org-role';
import { jumpTarget } from './file-facts';

/**
 * Without a URL there is nothing to share or save, so both actions end silently on null.
 */
const addressed = ({ name, url }: FileItem) => (url ? { name, url } : null);

async function share(file: FileItem): Promise<void> {
  const attachment = addressed(file);
  if (attachment && (await shareAttachment(attachment)) === 'error')
    showFileError('files.shareFailed', file.name);
}

function go(file: FileItem): void {
  const target = jumpTarget(file);
  // Checked before the panel closes, so a file without a target leaves it open.
  if (!target) return;
  closeAreaPanel('files');
  void goToMessage(target);
}

/** Returns the actions for files. `deleting` is the file whose deletion the person has yet to confirm. */
export function useFileActions() {
  const [deleting, remove] = useState<FileItem | null>(null);
  const myId = useStore((state) => state.profile?.user.id);
  const agents = useKnownAgents().byId;
  const { orgId, canAdmin } = useOrgRole();

  /** Returns whether the person can delete a file. Only admins can delete files that other people have sent. */
  const canRemove = ({ source, message_id, author: { type, id } }: FileItem): boolean => {
    // Without a loaded profile `myId` is missing, and nothing can be deleted yet.
    if (source !== 'attachment' || !message_id || type === 'zavi' || !myId) return false;
    // Without admin rights, a person can delete their own files and those of agents they know.
    // Admin rights count only within an organization.
    return (orgId !== null && canAdmin) || (type === 'user' ? id === myId : agents.has(id ?? ''));
  };

  return {
    go,
    save: (file: FileItem) => {
      const attachment = addressed(file);
      if (attachment) void saveWithToast(attachment);
    },
    share,
    canShare: canShareFile(),
    canReveal: canRevealAttachment(),
    canRemove,
    remove,
    deleting,
    stopDeleting: () => remove(null),
  };
}

export type FileActions = ReturnType<typeof useFileActions>;
