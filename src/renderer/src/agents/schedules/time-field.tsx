/*
 * Shows an hour and a minute as a time input, padded to a text such as `08:05`, and reports each
 * complete entry as two numbers. Seconds after the minutes are ignored.
 */
import { TextField } from 'bolm-ui/text-field';
import { translate } from '@/lib/texts/translate';

interface Time {
  hour: number;
  minute: number;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

export const TimeField = ({ hour, minute, onChange }: Time & { onChange: (time: Time) => void }) => (
  <TextField
    label={translate('ac.sched.time')}
    quietLabel
    type="time"
    value={`${twoDigits(hour)}:${twoDigits(minute)}`}
    onChange={({ target }) => {
      // Ignore an empty field instead of reading it as midnight.
      const time = /^(\d\d):(\d\d)/.exec(target.value);
      if (time) onChange({ hour: Number(time[1]), minute: Number(time[2]) });
    }}
  />
);
