package app.lilan.update;

import android.app.PendingIntent;
import android.content.BroadcastReceiver;
import android.content.Context;
import android.content.Intent;
import android.content.IntentFilter;
import android.content.IntentSender;
import android.content.pm.PackageInstaller;
import android.net.Uri;
import android.os.Build;
import android.provider.Settings;
import androidx.core.content.ContextCompat;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.File;
import java.io.FileInputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;

/** Installs a downloaded update of this app. */
@CapacitorPlugin(name = "AppUpdate")
public class AppUpdatePlugin extends Plugin {

    /** Whether the user allows this app to install packages; Android 8 began to ask. */
    @PluginMethod
    public void canInstall(PluginCall call) {
        boolean allowed =
            Build.VERSION.SDK_INT < Build.VERSION_CODES.O || getContext().getPackageManager().canRequestPackageInstalls();
        JSObject result = new JSObject();
        result.put("allowed", allowed);
        call.resolve(result);
    }

    @PluginMethod
    public void openInstallSettings(PluginCall call) {
        Uri thisApp = Uri.parse("package:" + getContext().getPackageName());
        getActivity().startActivity(new Intent(Settings.ACTION_MANAGE_UNKNOWN_APP_SOURCES, thisApp));
        call.resolve();
    }

    /** Ends when the installation has failed; after a success the system ends the app itself. */
    @PluginMethod
    public void install(PluginCall call) {
        Context context = getContext();
        PackageInstaller installer = context.getPackageManager().getPackageInstaller();
        PackageInstaller.SessionParams params =
            new PackageInstaller.SessionParams(PackageInstaller.SessionParams.MODE_FULL_INSTALL);
        // The system refuses a package of another name, and one of this name that is signed with another key.
        params.setAppPackageName(context.getPackageName());

        try {
            int id = installer.createSession(params);
            try (PackageInstaller.Session session = installer.openSession(id)) {
                write(new File(Uri.parse(call.getString("path", "")).getPath()), session);
                session.commit(whenAnswered(id, call));
            } catch (IOException | RuntimeException failure) {
                // Else what has been written so far fills the phone for days.
                installer.abandonSession(id);
                throw failure;
            }
        } catch (IOException | RuntimeException failure) {
            call.reject("The package could not be installed", failure);
        }
    }

    private void write(File file, PackageInstaller.Session session) throws IOException {
        try (InputStream from = new FileInputStream(file); OutputStream to = session.openWrite("update", 0, file.length())) {
            byte[] part = new byte[65536];
            for (int length = from.read(part); length >= 0; length = from.read(part)) to.write(part, 0, length);
            session.fsync(to);
        }
    }

    private IntentSender whenAnswered(int id, PluginCall call) {
        Context context = getContext();
        String action = context.getPackageName() + ".UPDATE_" + id;
        BroadcastReceiver receiver = new BroadcastReceiver() {
            @Override
            public void onReceive(Context receiving, Intent answer) {
                int status = answer.getIntExtra(PackageInstaller.EXTRA_STATUS, PackageInstaller.STATUS_FAILURE);
                if (status == PackageInstaller.STATUS_PENDING_USER_ACTION) {
                    Intent question = answer.getParcelableExtra(Intent.EXTRA_INTENT);
                    getActivity().startActivity(question);
                    return;
                }
                context.unregisterReceiver(this);
                if (status == PackageInstaller.STATUS_SUCCESS) call.resolve();
                else call.reject(answer.getStringExtra(PackageInstaller.EXTRA_STATUS_MESSAGE));
            }
        };
        ContextCompat.registerReceiver(context, receiver, new IntentFilter(action), ContextCompat.RECEIVER_NOT_EXPORTED);
        // The system adds its answer to the intent.
        int mutable = Build.VERSION.SDK_INT >= Build.VERSION_CODES.S ? PendingIntent.FLAG_MUTABLE : 0;
        Intent intent = new Intent(action).setPackage(context.getPackageName());
        return PendingIntent.getBroadcast(context, id, intent, mutable).getIntentSender();
    }
}
