/** Lets a flow wait until a dialog's callback says that it may go on. */
interface WaitAndGoLatch { go?: () => void, failed?: (reason?: unknown) => void, wait(): Promise<void> }

export function waitAndGo(): WaitAndGoLatch {
  const latch: WaitAndGoLatch = {
    wait: () => new Promise<void>((go, failed) => Object.assign(latch, { go, failed })),
  }
  return latch
}
