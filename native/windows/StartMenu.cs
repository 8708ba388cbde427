using System;
using System.Collections.Generic;
using System.Diagnostics;

static class StartMenu
{
    /// <summary>Starts the app with this name in the Start menu. The name is never run as a command.</summary>
    public static void Launch(string name)
    {
        dynamic shell = Activator.CreateInstance(Type.GetTypeFromProgID("Shell.Application"));
        List<KeyValuePair<string, string>> apps = new List<KeyValuePair<string, string>>();
        foreach (dynamic item in shell.NameSpace("shell:AppsFolder").Items())
            apps.Add(new KeyValuePair<string, string>((string)item.Name, (string)item.Path));
        // Short names come first, because "Uninstall Editor" contains "Editor" too.
        apps.Sort((a, b) => a.Key.Length - b.Key.Length);

        string id = Find(apps, app => Same(app.Key, name))
            ?? Find(apps, app => app.Key.IndexOf(name, StringComparison.CurrentCultureIgnoreCase) >= 0)
            // Windows translates the names of its own apps, but not those of their files.
            ?? Find(apps, app => app.Value.EndsWith("\\" + name + ".exe", StringComparison.OrdinalIgnoreCase));
        if (id == null) throw new Failure("not-in-start-menu", name);
        Process.Start("explorer.exe", "\"shell:AppsFolder\\" + id + "\"");
    }

    static string Find(List<KeyValuePair<string, string>> apps, Predicate<KeyValuePair<string, string>> fits)
    {
        // If no app fits, this is an empty pair, whose value is null.
        return apps.Find(fits).Value;
    }

    static bool Same(string a, string b)
    {
        return string.Equals(a, b, StringComparison.CurrentCultureIgnoreCase);
    }
}
