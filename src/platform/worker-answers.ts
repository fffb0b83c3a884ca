/** What a `WorkerQueue` sends, and what it gets back. */
export interface Question {
  id: number;
  call: string;
  args: readonly unknown[];
}
export type Answer = { id: number } & ({ result: unknown } | { error: unknown });

type Service = Record<string, (...args: unknown[]) => unknown>;

async function answer(service: object, { id, call, args }: Question): Promise<void> {
  try {
    const result = await (service as Service)[call]?.(...args);
    const pictures = [result, ...Object.values(result ?? {})].filter((part) => part instanceof ImageBitmap);
    postMessage({ id, result } satisfies Answer, { transfer: pictures });
  } catch (error) {
    // After such an error the memory of a WebAssembly module can't be trusted: this ends the worker.
    if (error instanceof WebAssembly.RuntimeError) reportError(error);
    else postMessage({ id, error } satisfies Answer);
  } finally {
    for (const arg of args) if (arg instanceof ImageBitmap) arg.close();
  }
}

/** Lets a worker answer what a `WorkerQueue` asks. Pictures among the arguments are closed afterwards. */
export function answerCalls(service: object): void {
  addEventListener('message', ({ data }: MessageEvent<Question>) => void answer(service, data));
}
