// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openWorkspace } from '@/store/testing/workspace';
import { useProbe } from './use-probe';

// Lets the test skip the typing pause without really waiting.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('checks an address only once if Enter is pressed before the pause in typing', async () => {
  const probeMcpServer = vi.fn(async (url: string) => ({ url, auth: 'header' as const }));
  const onFound = vi.fn();
  openWorkspace({ probeMcpServer });
  const { result } = renderHook(() => useProbe('https://mcp.example.com/mcp', onFound));
  // Stands for pressing Enter. It records the address as asked, while the timer from the first
  // render is still pending.
  await act(async () => void result.current.probeNow());
  // Goes well past the pause of 700 ms, so that timer fires and has to skip its request.
  await act(() => vi.advanceTimersByTimeAsync(2000));
  expect(probeMcpServer).toHaveBeenCalledOnce();
  expect(onFound).toHaveBeenCalledOnce();
});
