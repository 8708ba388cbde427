import { expect, test } from 'vitest';
import { createEchoGate, quietAtEnd } from './echo-gate';

/** Returns 128 ms of sound at a level from 0 to 1. */
const sound = (level: number) => new Uint8Array(new Int16Array(2048).fill(Math.round(level * 32_768)).buffer);
const isSilent = (chunk: Uint8Array) => chunk.every((byte) => byte === 0);

test('while the application speaks, only a louder voice passes the gate, including its first word', () => {
  const gate = createEchoGate();
  const voice = sound(0.3);
  // A person who was already speaking is still heard.
  expect([gate(voice, false), gate(voice, true, 0.1)]).toEqual([voice, voice]);
  gate(sound(0), false);
  // A short noise, such as a knock on the table, is silenced.
  expect([isSilent(gate(voice, true, 0.1)), isSilent(gate(sound(0), true, 0.1))]).toEqual([true, true]);
  const first = gate(voice, true, 0.1);
  expect([first.length, isSilent(first)]).toEqual([voice.length, true]);
  expect(gate(voice, true, 0.1)).toEqual(new Uint8Array([...voice, ...voice]));
  const pauses = Array.from({ length: 5 }, () => isSilent(gate(sound(0.001), true, 0.1)));
  expect(pauses).toEqual([false, false, false, true, true]);
  expect(gate(voice, false)).toBe(voice);
  gate(sound(0), false);
  // A word that began just before the application fell silent is complete.
  gate(voice, true, 0.1);
  expect(gate(voice, false)).toEqual(new Uint8Array([...voice, ...voice]));
});

test('a loud echo does not pass the gate, even when it becomes louder', () => {
  const gate = createEchoGate();
  // With loud speakers, the microphone hears a fifth of what is played, then a third.
  for (let i = 0; i < 20; i += 1) expect(isSilent(gate(sound(0.04), true, 0.2))).toBe(true);
  for (let i = 0; i < 20; i += 1) expect(isSilent(gate(sound(0.07), true, 0.2))).toBe(true);
});

test('the silence at the end of a chunk is measured in frames', () => {
  const chunk = sound(0.3);
  expect(quietAtEnd(chunk)).toBe(0);
  chunk.fill(0, chunk.length / 4);
  expect(quietAtEnd(chunk)).toBe(80);
  expect(quietAtEnd(sound(0.001))).toBe(null);
});
