import { useState } from 'react';
import { saveWithToast, showFileError } from '@/attachments/file-actions';
import type { FileItem } from '@/lib/records/files';
import { canRevealAttachment, canShareFile, shareAttachment } from '@/store/attachments';
import { closeAreaPanel } from '@/store/panels';
import { useStore } from '@/store/state';
import { goToMessage } from '@/ui/jump-to-message';
import { useKnownAgents } from '@/ui/known-agents';
import { useOrgRole } from '@/ui/org-role';
import { jumpTarget } from './file-facts';

const addressed = ({ name, url }: FileItem) => (url ? { name, url } : null);

async function share(file: FileItem): Promise<void> {
  const attachment = addressed(file);
  if (attachment && (await shareAttachment(attachment)) === 'error')
    showFileError('files.shareFailed', file.name);
}

function go(file: FileItem): void {
  const target = jumpTarget(file);
  if (!target) return;
  closeAreaPanel('files');
  void goToMessage(target);
}

/** What the person can do with a file; `deleting` waits for their answer. */
export function useFileActions() {
  const [deleting, remove] = useState<FileItem | null>(null);
  const myId = useStore((state) => state.profile?.user.id);
  const agents = useKnownAgents().byId;
  const { orgId, canAdmin } = useOrgRole();

  /** Only what was sent, by people or agents: one's own, one's agents', and everything for who runs the place. */
  const canRemove = ({ source, message_id, author: { type, id } }: FileItem): boolean => {
    if (source !== 'attachment' || !message_id || type === 'zavi' || !myId) return false;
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
