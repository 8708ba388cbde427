/*
 * Shows a person's photo, or their initials if there is no usable photo address or the picture
 * fails to load.
 */
import { Avatar } from 'bolm-ui/avatar';
import { useState } from 'react';
import type { Human } from '@/lib/records/people';
import { initialsOf } from './initials';

interface HumanAvatarProps {
  human?: Pick<Human, 'name' | 'avatar_url'> | null;
  /** Used for the initials if `human` has no name. */
  name?: string | null;
  size?: number;
}

export function HumanAvatar({ human, name, size = 24 }: HumanAvatarProps) {
  // Holds the address that failed instead of a flag, so a changed `avatar_url` is tried at once
  // without a reset.
  const [failed, setFailed] = useState<string | null>(null);
  const url = human?.avatar_url;
  // Relative addresses and schemes other than HTTP and HTTPS count as no photo.
  const photo = url && /^https?:\/\//i.test(url) && url !== failed ? url : null;
  return (
    <Avatar size={size} look="person" shape="circle" fallback={initialsOf(human?.name || name || '')}>
      {photo && (
        <img
          className="human-ava-img"
          src={photo}
          alt=""
          draggable={false}
          onError={() => setFailed(photo)}
        />
      )}
    </Avatar>
  );
}
