/** What we read of the answers and events of Chromium's debugging protocol. */
export type Protocol = {
  calls: {
    'Browser.getWindowForTarget': { windowId: number; bounds: { windowState: string } };
    'Emulation.getScreenInfos': {
      screenInfos: { left: number; top: number; width: number; height: number; isPrimary: boolean }[];
    };
    'Page.addScriptToEvaluateOnNewDocument': { identifier: string };
    'Page.captureScreenshot': { data: string };
    'Page.navigate': { errorText?: string };
    'Page.printToPDF': { data: string };
    'Runtime.evaluate': {
      result: { value?: unknown };
      exceptionDetails?: { text: string; exception?: { description?: string } };
    };
    'SystemInfo.getProcessInfo': { processInfo: { type: string; id: number }[] };
    'Target.attachToTarget': { sessionId: string };
    'Target.createBrowserContext': { browserContextId: string };
    'Target.createTarget': { targetId: string };
  };
  events: {
    'Fetch.requestPaused': { requestId: string; frameId: string; request: { url: string } };
    'Page.frameNavigated': { frame: { parentId?: string; url: string; unreachableUrl?: string } };
    'Page.loadEventFired': object;
    'Runtime.bindingCalled': { payload: string; executionContextId: number };
    'Runtime.executionContextCreated': {
      context: { id: number; origin: string; auxData: { frameId: string; isDefault: boolean } };
    };
    'Target.targetCrashed': { targetId: string; status: string; errorCode: number };
    'Target.targetCreated': TargetNews;
    'Target.targetDestroyed': { targetId: string };
    'Target.targetInfoChanged': TargetNews;
  };
};

export type TargetNews = { targetInfo: { targetId: string; url: string } };
