import type { Channel } from './messages';
import type { Preview } from './previews';

/** A shared file, a web page that an agent serves, or a picture from the chats of earlier versions. */
export interface FileItem {
  /** Unique only among items with the same `source`. */
  id: string;
  source: 'attachment' | 'preview' | 'legacy';
  name: string;
  mime?: string | null;
  size?: number | null;
  url?: string | null;
  thumbnail_url?: string | null;
  display_url?: string | null;
  kind: 'image' | 'file';
  created_at: string;
  author: FileAuthor;
  place?: FilePlace | null;
  message_id?: string | null;
  preview?: (Partial<Preview> & Pick<Preview, 'id'>) | null;
  legacy?: { generated?: boolean; session_title?: string | null } | null;
  source_path?: string | null;
}

export interface FileAuthor {
  type: 'user' | 'agent' | 'zavi';
  id?: string | null;
  name: string;
}

export interface FilePlace {
  channel_id: string;
  thread_root_id?: string | null;
  kind: Channel['kind'];
  name: string;
}
